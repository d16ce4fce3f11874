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
