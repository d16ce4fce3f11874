import { omitBy } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions, { type FailedServerLogin } from '../actions/ServerActions';
import ServiceActions, { type Refreshing } from '../actions/ServiceActions';
import { type ActionReference, appFlux, type DispatchedAction, StoreModel } from '../libs/appFlux';
import { APIFetchState, type APIFetchStateType } from '../types/APIFetchState';
import {
  getSecurityIntegrationDeviceKey,
  getSecurityIntegrationSensorKey,
  getServerKey,
  getServiceKey,
  isOwnedBy,
  withoutOwners,
} from '../types/StoreUtils';

type ActionId = `${string}.${string}`;

/** The action that starts a call. */
export type CallReference = ActionReference<unknown, ActionId>;

/** How far the calls to one source have come, by the id of the action that starts each. */
export type APIFetchStates = {
  readonly [call: ActionId]: APIFetchStateType;
  /** The error code of the last failed log-in, where it is certain. Counts only while `performLogin` has failed. */
  readonly loginError?: number;
  /** How those calls had ended that were made again since. */
  readonly earlier?: { readonly [call: string]: APIFetchStateType | undefined };
  /**
   * From when a log-in may have ended, as that to a web service in a pause, until there is a new one, or there can't be. A new
   * log-in to a recorder that replaces one that has held sets it by itself.
   */
  readonly isRefreshing?: true;
};

/** By the key of the source. */
type State = { readonly [sourceKey: string]: APIFetchStates };

const PREFIXES_TO_REDUCE = ['fetch', 'perform'];
const OUTCOMES = { Success: APIFetchState.success, Error: APIFetchState.error };

/** The call that an action belongs to, and what the action says about it. */
function readCall(actionId: string): { id: ActionId; state: APIFetchStateType } | undefined {
  const [setName, name, ...rest] = actionId.split('.');
  if (!name || rest.length > 0) return undefined;
  if (!PREFIXES_TO_REDUCE.some((prefix) => name.startsWith(prefix))) return undefined;
  for (const [ending, state] of Object.entries(OUTCOMES)) {
    if (name.endsWith(ending)) return { id: `${setName}.${name.slice(0, -ending.length)}`, state };
  }
  return { id: `${setName}.${name}`, state: APIFetchState.started };
}

type Sources = { sensor?: unknown; device?: unknown; server?: unknown; service?: unknown };

/** The key of what a payload is about, or of the source itself. A device goes before its recorder. */
function getSourceKey(data: object): string | null {
  const { sensor = data, device = data, server = data, service = data }: Sources = data;
  if (sensor instanceof KZWEB2.SecurityIntegrationsDeviceSensor) {
    return getSecurityIntegrationSensorKey(sensor);
  }
  if (device instanceof KZWEB2.SecurityIntegrationsDevice) return getSecurityIntegrationDeviceKey(device);
  if (server instanceof KZWEB2.Server) return getServerKey(server);
  if (service instanceof KZWEB2.Service) return getServiceKey(service);
  return null;
}

const STARTS_ANEW: readonly string[] = [
  ServerActions.ENABLE_SERVER,
  ServiceActions.ENABLE_SERVICE,
  ServiceActions.ADD_SERVICE,
  ServerActions.FORGET_CALLS,
  ServiceActions.FORGET_CALLS,
];
const ENDS: readonly string[] = [
  ServerActions.DISABLE_SERVER,
  ServerActions.DROP_SERVER,
  ServiceActions.DISABLE_SERVICE,
  ServiceActions.DELETE_SERVICE,
];

/**
 * What has failed before a new log-in, as in a dead spot, counts as never asked, and so is asked again. So does what was asked
 * of the session before, whose answer nobody hears.
 */
const withoutFailures = ({ loginError, earlier, ...calls }: APIFetchStates = {}): APIFetchStates => ({
  ...omitBy(
    calls,
    (state, call) => state === APIFetchState.error || call === ServerActions.PERFORM_KEEP_ALIVE,
  ),
  ...(earlier && { earlier: omitBy(earlier, (state) => state === APIFetchState.error) }),
  ...(loginError !== undefined && { loginError }),
});

const withRefreshing = (
  { isRefreshing: _, ...calls }: APIFetchStates,
  isRefreshing: boolean | undefined,
): APIFetchStates => ({ ...calls, ...(isRefreshing && { isRefreshing }) });

/** Whether a log-in has begun that replaces one that has held. */
const isRenewal = (before: APIFetchStates | undefined, state: APIFetchStateType): boolean =>
  state === APIFetchState.started &&
  (before?.isRefreshing === true || before?.[ServerActions.PERFORM_LOGIN] === APIFetchState.success);

/** While a call is made again, its earlier outcome is still all that is known. */
function withCall(calls: APIFetchStates, id: ActionId, state: APIFetchStateType): APIFetchStates {
  const hasEnded = calls[id] !== undefined && calls[id] !== APIFetchState.started;
  const isAnew = hasEnded && state === APIFetchState.started;
  return { ...calls, ...(isAnew && { earlier: { ...calls.earlier, [id]: calls[id] } }), [id]: state };
}

/**
 * Nobody may hear any more how the calls end that are under way to the recorders of a web service, or to the devices of a
 * recorder, that is begun anew. They count as failed, and so are made again.
 */
function giveUpWithin(state: State, ownerKey: string): State {
  const within = Object.entries(state).filter(([key]) => isOwnedBy(key, [ownerKey]));
  return { ...state, ...Object.fromEntries(within.map(([key, calls]) => [key, withoutPending(calls)])) };
}

function withoutPending(calls: APIFetchStates): APIFetchStates {
  const pending = Object.keys(calls).filter((call) => calls[call as ActionId] === APIFetchState.started);
  return { ...calls, ...Object.fromEntries(pending.map((call) => [call, APIFetchState.error])) };
}

/** Gives the same state when the action is none of its business. */
function getNextState(state: State, actionId: string, payload: object): State {
  const key = getSourceKey(payload);
  if (key === null) return state;
  if (STARTS_ANEW.includes(actionId))
    return { ...giveUpWithin(state, key), [key]: withRefreshing({}, state[key]?.isRefreshing) };
  if (ENDS.includes(actionId)) return withoutOwners(state, key);
  if (actionId === ServiceActions.SET_REFRESHING) {
    const { isRefreshing }: Partial<Refreshing> = payload;
    const calls = state[key]; // none where it was taken out of use meanwhile
    return calls ? { ...state, [key]: withRefreshing(calls, isRefreshing) } : state;
  }

  const call = readCall(actionId);
  if (!call || call.id === ServerActions.PERFORM_LOGOUT) return state; // nobody waits for a log-out
  const calls =
    actionId === ServerActions.PERFORM_LOGIN_SUCCESS ? withoutFailures(state[key]) : (state[key] ?? {});
  const asked = withCall(calls, call.id, call.state);
  const isLogin = call.id === ServerActions.PERFORM_LOGIN;
  const entry = isLogin ? withRefreshing(asked, isRenewal(state[key], call.state)) : asked;
  if (actionId !== ServerActions.PERFORM_LOGIN_ERROR) return { ...state, [key]: entry };
  const { status }: Partial<FailedServerLogin> = payload;
  return {
    ...state,
    [key]: {
      ...entry,
      loginError: status && isRefusal(status) ? status.errorCode : undefined,
    },
  };
}

/**
 * Follows every call to a web service, a recorder or a device by the names of its three actions: `fetchX` or
 * `performX`, then `fetchXSuccess` or `fetchXError`.
 */
class APIFetchStoreModel extends StoreModel<State> {
  constructor() {
    super({});
  }

  protected override reduce(state: State, { id, payload }: DispatchedAction): State {
    if (id === ApplicationActions.RESET_ALL_DATA) return {};
    const isRecord = typeof payload === 'object' && payload !== null;
    return isRecord ? getNextState(state, id, payload) : state;
  }

  static getSourceKey(data: object): string | null {
    return getSourceKey(data);
  }

  /** A device and a sensor of one recorder can share an entry: ask for single calls of theirs, never for any. */
  static getAPIFetchStates(source: object): APIFetchStates | undefined {
    const key = getSourceKey(source);
    return key === null ? undefined : APIFetchStore.getField(key);
  }

  /**
   * Whether a log-in to a recorder, or to its web service, is being made anew: until then, nothing that it sends can be relied
   * on. Without a key, whether that is so anywhere.
   */
  static isRefreshing(sourceKey?: string): boolean {
    const keys =
      sourceKey === undefined
        ? Object.keys(APIFetchStore.getState())
        : [sourceKey, sourceKey.split('/')[0] ?? ''];
    return keys.some((key) => APIFetchStore.getField(key)?.isRefreshing);
  }

  static getAPIFetchState(source: object, { id }: CallReference): APIFetchStateType | undefined {
    return APIFetchStore.getAPIFetchStates(source)?.[id];
  }

  /** How a call has ended last, also while it is made again; `started` only until its first answer. */
  static getLastOutcome(source: object, { id }: CallReference): APIFetchStateType | undefined {
    const { [id]: state, earlier } = APIFetchStore.getAPIFetchStates(source) ?? {};
    return (state === APIFetchState.started && earlier?.[id]) || state;
  }
}

const APIFetchStore = appFlux.createStore(APIFetchStoreModel, 'APIFetchStore');
export default APIFetchStore;
