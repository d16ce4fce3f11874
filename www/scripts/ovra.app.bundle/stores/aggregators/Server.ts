import * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { isLoginRequired, lacksCredentials } from '../../libs/connection/OvraUtils';
import { remember } from '../../libs/flux/remember';
import { APIFetchState } from '../../types/APIFetchState';
import { type ConnectionType, ConnectionTypes } from '../../types/ConnectionTypes';
import { MissingServer } from '../../types/MissingServer';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import APIFetchStore from '../APIFetchStore';
import ApplicationStore from '../ApplicationStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import { hasLastFailed } from './calls';
import { may, type Right } from './may';
import { isUnavailable } from './Service';

export function getServerStatus(server: KZWEB2.Server): ConnectionType {
  const userData = ServerStore.getUserData(server);
  // Where the user has chosen to type a log-in, it is asked for also while the recorder is switched off.
  const wantsLogin = userData?.enabled || userData?.loginType === ServerLoginTypes.explicit;
  if (wantsLogin && lacksLogin(server)) return ConnectionTypes.loginRequired;

  const calls = APIFetchStore.getAPIFetchStates(server);
  if (!userData?.enabled || !calls) return ConnectionTypes.disabled;
  if (isUnavailable(server.service)) return ConnectionTypes.connectionFailed;
  switch (calls[ServerActions.PERFORM_LOGIN]) {
    case APIFetchState.started:
      return ConnectionTypes.performingLogin;
    case APIFetchState.success:
      return hasLastFailed(calls) ? ConnectionTypes.connectedWithErrors : ConnectionTypes.connected;
    case APIFetchState.error:
      if (calls.loginError === undefined) return ConnectionTypes.loginFailed;
      return calls.loginError === KZWEB2.serverLoginError.invalidCredentials
        ? ConnectionTypes.invalidCredentials
        : ConnectionTypes.loginRefused;
    default:
      return ConnectionTypes.connecting;
  }
}

/**
 * The same, but that a recorder in use counts as connecting while it waits for its turn at the start: whoever took it for "Disabled"
 * would switch it on, or give up what it is about to bring. One that is missing can't be connected to.
 */
export function getServerState(server: KZWEB2.Server): ConnectionType {
  if (server instanceof MissingServer) return ConnectionTypes.connectionFailed;
  const status = getServerStatus(server);
  const isInLine = status === ConnectionTypes.disabled && ServerStore.isEnabled(server);
  return isInLine ? ConnectionTypes.connecting : status;
}

/**
 * Whether a recorder can't be used before the user enters a log-in. Where they have chosen to log in, they want that also on one
 * that is open to all.
 */
export function lacksLogin(server: KZWEB2.Server): boolean {
  const userData = ServerStore.getUserData(server);
  if (!userData) return false;
  const serviceUserData = ServiceStore.getUserData(server.service);
  return lacksCredentials(userData, serviceUserData) || isLoginRequired(server, userData, serviceUserData);
}

const CONNECTED: readonly ConnectionType[] = [ConnectionTypes.connected, ConnectionTypes.connectedWithErrors];

const hasConnection = (server: KZWEB2.Server): boolean => CONNECTED.includes(getServerStatus(server));

export const getConnectedServers = remember<readonly KZWEB2.Server[]>(() =>
  ServerStore.getServers().filter(hasConnection),
);

/** Whether one recorder is connected, which judges no other. What is drawn looks into the list, which changes less often. */
export const isConnected = (server: KZWEB2.Server): boolean =>
  ServerStore.getState().servers.includes(server) && hasConnection(server);

/** Whether what is sent to a recorder now can be relied on. Without a network, or while a log-in is made anew, it can't. */
export const isInReach = (server: KZWEB2.Server): boolean =>
  !ApplicationStore.isAppOffline() &&
  isConnected(server) &&
  !APIFetchStore.isRefreshing(getServerKey(server));

/** Whether the last log-in to a recorder has succeeded, also where its web service is unavailable by now. */
export const isLoggedIn = (server: KZWEB2.Server): boolean =>
  APIFetchStore.getAPIFetchState(server, ServerActions.performLogin) === APIFetchState.success;

/** The recorders whose session may still hold: the connected ones, and those whose web service is unavailable. */
export function getServersWithSession(): readonly KZWEB2.Server[] {
  return ServerStore.getEnabledServers().filter(isLoggedIn);
}

/** The connected recorders with which the user may do something. */
export const getServersFor = (right: Right): readonly KZWEB2.Server[] =>
  getConnectedServers().filter((server) => may(right, server));
