import type * as KZWEB2 from '../../api-v2';
import { maximumEnabledServers } from '../core/limits';
import type { SystemEntry, SystemRecord } from '../core/records';
import { state } from './state';

/** Questions about the shared state. Ids are compared as text. */

const isSame = (one: unknown, other: unknown): boolean => `${one}` === `${other}`;

export const serverInfoForServerId = (
  systems: readonly SystemRecord[],
  id: string | number,
): SystemRecord | undefined => systems.find(({ server }) => isSame(server.id, id));

export const serverInfoForSessionId = (
  systems: readonly SystemRecord[],
  sessionId: string | number,
): SystemRecord | undefined => systems.find(({ server }) => isSame(server.sessionId, sessionId));

export const findServerFromId = (id: string | number): KZWEB2.Server | undefined => getSystem(id)?.server;

export const getSystem = (id: string | number): SystemRecord | undefined =>
  state.serversInfo.find(({ instance }) => isSame(instance.server.id, id))?.instance;

export const getLoadedSystems = (): SystemRecord[] =>
  state.serversInfo.map(({ instance }) => instance).filter(({ loaded }) => loaded);

/** The place of a system by its id or by its session; -1 when there is none. */
export const getServerIndex = (id: string | number): number =>
  state.serversInfo.findIndex(
    ({ instance: { server } }) => isSame(server.id, id) || isSame(server.sessionId, id),
  );

export const getServerInfo = ({ id }: KZWEB2.Server): SystemEntry | undefined =>
  state.serversInfo.find(({ instance }) => isSame(instance.server.id, id));

export const getLoadedServers = (): KZWEB2.Server[] => getLoadedSystems().map(({ server }) => server);

export const getServersList = (): KZWEB2.Server[] => state.serversInfo.map(({ instance }) => instance.server);

/** Whether the system logs in with a token that an earlier log-in has brought. */
export const checkForToken = (id: string | number): boolean =>
  state.localStorageInfo.token.some(({ serverId }) => isSame(serverId, id));

/** Whether no more systems may be logged in without somebody who types a password. */
export const reachedMaxEnabledServers = (): boolean =>
  getLoadedServers().filter(isAutomatic).length >= maximumEnabledServers;

/** Whether a system logs in with a token, or with what the web service keeps: then the log-in has no user name. */
export function isAutomatic(server: KZWEB2.Server): boolean {
  const isKept = state.localStorageInfo.autoLogin.some((id) => isSame(id, server.id));
  return isKept || checkForToken(server.id) || (server.isLoggedIn() && server.username === '');
}
