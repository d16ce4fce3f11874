import { publish } from '../core/bus';
import { maximumEnabledServers } from '../core/limits';
import type { SystemEntry, SystemRecord } from '../core/records';
import { isAutomatic } from '../state/queries';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { askForPassword, logIn } from './logIn';
import { beginStep, isUnderWay } from './progress';

export { followProgress, type Progress, progressOf } from './progress';

/** Has a system loaded, after a log-in where one is needed. One that is already on the way goes on as it is. */
export function connectSystem(system: SystemRecord): void {
  if (system.loaded || isUnderWay(system)) return;
  const { id, loginRequired, canAutoLogin } = system.server;
  const { prompt, token } = state.localStorageInfo;
  const entry = token.find(({ serverId }) => serverId === id);
  if (prompt.includes(id) || (loginRequired && !entry && !canAutoLogin)) askForPassword(system);
  else if (entry) void logIn(system, { by: 'token', ...entry });
  else if (!canAutoLogin) void loadSystem(system);
  else if (isFull()) beginStep(system, 'failed');
  else void logIn(system, { by: 'kept' });
}

/** Whether no more systems may be logged in by themselves, counting those that are about to be. */
export function isFull(): boolean {
  const counts = ({ instance }: SystemEntry) =>
    instance.loaded
      ? isAutomatic(instance.server)
      : isUnderWay(instance) && (instance.server.canAutoLogin || isAutomatic(instance.server));
  return state.serversInfo.filter(counts).length >= maximumEnabledServers;
}

/** Disconnects a system for the user, so that no start connects it by itself. One that asks each time goes on asking. */
export function disconnectSystem({ server: { id } }: SystemRecord): void {
  publish('logoutServer', id);
  const { localStorageInfo: choices } = state;
  const isAskedFor = choices.prompt.includes(id);
  if (!isAskedFor && !choices.autoLogin.includes(id)) return;
  if (isAskedFor) removeFrom(choices.token, ({ serverId }) => serverId === id);
  for (const list of [choices.passthrough, choices.autoLogin]) removeFrom(list, (listed) => listed === id);
  publish('updateLocalStorage', choices);
}

/** The lists are changed in place, since others hold them. */
const removeFrom = <Item>(list: Item[], isMeant: (item: Item) => boolean) =>
  list.splice(0, list.length, ...list.filter((item) => !isMeant(item)));
