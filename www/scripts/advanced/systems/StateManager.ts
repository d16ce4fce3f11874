/*
 * Writes what the messages of the bus report into the shared state, where other code reads it.
 * Most handlers store one value. Those for systems maintain state.serversInfo, which holds an
 * entry for each listed system with four log-in flags, of which at most one is set. When a system
 * has loaded, its name is also followed through a subscription, so that a later change reaches the
 * server object.
 */
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import { errors } from '../../api-v2/head/errors';
import { isRefusal } from '../../api-v2/request/answers';
import type { Server } from '../../api-v2/Server';
import { getRefusalReason } from '../../api-v2/server/login';
import { subscribe } from '../core/bus';
import type { MessageArguments } from '../core/messages';
import type { LoginOutcome, SystemRecord } from '../core/records';
import { getServerIndex, getSystem } from '../state/queries';
import { state } from '../state/state';
import { byName } from './order';
import { SubscriptionManager } from './SubscriptionManager';
import { applyDefault, applySettings } from './settings';
import { tellName } from './tellName';

/** How a log-in has ended, by what the web service says of it. Any other text tells nothing, unless it refuses. */
const outcomes: ReadonlyMap<string, LoginOutcome> = new Map([
  [errors.jsonLoginFailed, 'loginFailed'],
  ['Incorrect Username/Password.', 'loginError'],
  ['Internal Server Error.', 'configError'],
]);

/** Keeps the shared state true. */
export class StateManager {
  readonly #subscriptions = new SubscriptionManager();

  constructor() {
    // The inputs must be in the page before the constructor runs, since they are read only once.
    // Settings that arrive with retrieveLocalStorage are applied on top of these defaults.
    for (const { name, value } of document.querySelectorAll<HTMLInputElement>('#settings-default input')) {
      applyDefault(state.localStorageInfo.settings, name, value);
    }
    this.#followSystems();
    subscribe('setStateControllerService', (service) => {
      state.service = service;
    });
    subscribe('modeChange', (mode) => {
      state.modes.main = mode;
    });
    subscribe('searchModeChange', (mode) => {
      state.modes.search = mode;
    });
    subscribe('searchCreated', (search) => {
      state.search = search;
    });
    subscribe('searchDestroyed', () => {
      state.search = undefined;
    });
    subscribe('videoExportStartTimeSet', (start) => {
      // Copying the other mark along keeps it: setting the start leaves an end that was set
      // before.
      state.exportMarks = { ...state.exportMarks, start };
    });
    subscribe('videoExportEndTimeSet', (end) => {
      state.exportMarks = { ...state.exportMarks, end };
    });
    subscribe('playStateChange', (playState) => {
      state.playState = playState;
    });
    subscribe('retrieveLocalStorage', takeChoices);
    subscribe('pageDataStateUpdated', (pageData) => {
      state.pageData = pageData;
    });
    subscribe('serversViewsLoaded', (systems, views) => {
      state.views = views;
      state.listedUnder.views = sessionsOf(systems);
    });
    subscribe('serverMapsLoaded', (systems, maps) => {
      state.maps = maps;
      state.listedUnder.maps = sessionsOf(systems);
    });
    subscribe('serverGroupsLoaded', (_loaded, groups) => {
      state.groups = groups;
    });
    subscribe('viewSet', (view) => {
      state.shownView = view;
    });
    subscribe('viewRemoved', () => {
      state.shownView = undefined;
    });
    subscribe('userActivatedTriggers', (triggers) => {
      state.userActivatedTriggers = triggers;
    });
  }

  #followSystems(): void {
    subscribe('serverListRetrieved', (_systems, added) => {
      // Spreading the flags gives each new entry its own copy, so an outcome set for one system
      // doesn't show on another. Systems that were listed before keep their entries and flags.
      const flags = { loginFailed: false, loginError: false, loginCanceled: false, configError: false };
      state.serversInfo.push(...added.map((instance) => ({ instance, ...flags })));
      sortSystems();
    });
    subscribe('serverListRenewed', (gone) => {
      const { serversInfo } = state;
      // The array stays the same object and only its contents change. The filter has finished
      // before splice removes anything, because arguments are evaluated first.
      serversInfo.splice(
        0,
        serversInfo.length,
        ...serversInfo.filter(({ instance }) => !gone.includes(instance)),
      );
    });
    subscribe('systemNameChanged', sortSystems);
    subscribe('loadMultipleServers', () => {
      state.WSConnecting = true;
    });
    subscribe('multipleServersLoaded', () => {
      state.WSConnecting = false;
    });
    subscribe('loginServerResponse', (status, id) => {
      if (status.isPresumed) return; // a web service that restarts knows no password
      // The table decides first, so 'Internal Server Error.' gives configError even if the status
      // is a refusal. A refusal with a text that isn't in the table counts as loginError. Anything
      // else gives false, and the flags stay as they are.
      const outcome = outcomes.get(status.errorText) ?? (isRefusal(status) && 'loginError');
      if (outcome) setOutcome(id, outcome, isRefusal(status) ? getRefusalReason(status) : undefined);
    });
    subscribe('loginCanceled', (id) => setOutcome(id, 'loginCanceled'));
    // Without an outcome all four flags are cleared, and the refusal reason with them.
    subscribe('serverLoggedOut', ({ server }) => setOutcome(server.id));
    subscribe('serverLoaded', (id, isLoaded) => {
      setOutcome(id, isLoaded ? undefined : 'loginFailed');
      // After a failure this is false and the handler ends here. Only a loaded system that is
      // still listed has its name told and followed.
      const system = isLoaded && getSystem(id);
      if (!system) return;
      tellName(system.server);
      this.#followName(system.server);
    });
  }

  /**
   * serverLoaded can come repeatedly for the same system, so the check keeps it at one
   * subscription. A log-out drops that one, and the next load subscribes again.
   */
  #followName(server: Server): void {
    const { server: topic } = pubSubTopic;
    if (this.#subscriptions.hasSubscriptions(server, topic)) return;
    // A publication without a second argument falls back to the server itself, and an empty name
    // leaves the present one in place.
    this.#subscriptions.subscribeFn(topic, server, (_subscription, { name }: Server = server) => {
      server.name = name || server.name;
      tellName(server);
    });
  }
}

/**
 * A snapshot: if a system gets another session later, the map still holds the old id, and
 * comparing the two shows that the list was made under an earlier session.
 */
const sessionsOf = (systems: readonly SystemRecord[]): ReadonlyMap<SystemRecord, string> =>
  new Map(systems.map((system) => [system, system.server.sessionId]));

/** Whoever lists the systems without an order of their own has them by name. */
const sortSystems = (): void =>
  void state.serversInfo.sort((one, other) => byName(one.instance.server, other.instance.server));

/** Sets one of a system's flags, and takes back the others. */
function setOutcome(id: string, outcome?: LoginOutcome, refusalReason?: string): void {
  const entry = state.serversInfo[getServerIndex(id)];
  if (!entry) return;
  // Overwritten on every call, so that a reason doesn't outlast the refusal it came with.
  entry.refusalReason = refusalReason;
  for (const flag of ['loginFailed', 'loginError', 'loginCanceled', 'configError'] as const) {
    entry[flag] = flag === outcome;
  }
}

/** Changes the lists in place, since others hold them. */
function takeChoices(...[{ settings, ...lists }]: MessageArguments<'retrieveLocalStorage'>): void {
  const { localStorageInfo } = state;
  // A list that the message lacks is replaced by itself and so keeps its items, as they are spread
  // into the arguments before splice removes them. With ['3'] for a list of ['1', '2'], the same
  // array then holds only '3'.
  const replace = <Item>(list: Item[], items: readonly Item[] = list) =>
    list.splice(0, list.length, ...items);
  replace(localStorageInfo.enabled, lists.enabled);
  replace(localStorageInfo.prompt, lists.prompt);
  replace(localStorageInfo.passthrough, lists.passthrough);
  replace(localStorageInfo.autoLogin, lists.autoLogin);
  replace(localStorageInfo.token, lists.token);
  applySettings(localStorageInfo.settings, settings);
}
