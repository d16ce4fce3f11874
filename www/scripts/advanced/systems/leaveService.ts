import { logoutNoteOf } from '../../api-v2/head/logoutNote';
import { publish } from '../core/bus';
import { loadPersistently } from '../kit/loadLate';
import { state } from '../state/state';
import { askToLogOut } from './askToLogOut';
import { readList, writeList } from './localStore';
import { deleteTokens } from './tokenVault';

/**
 * All windows of this browser go along with a log-out for as long as it is noted, since each has sessions of its own and would
 * go on showing video to whoever comes next. One that has slept finds no note any more, and leaves the next log-in alone.
 */
const NOTE = logoutNoteOf(location.pathname);
const isNoted = () => readList(NOTE).length > 0;

let isLeaving = false;

addEventListener('storage', ({ key, newValue }) => {
  if (key !== NOTE || newValue === null) return;
  if (isNoted()) void leave();
  else location.reload();
});

/** Whether the page may start. A log-out that is yet to be made comes first. */
export function mayStart(): boolean {
  if (isNoted()) void leave();
  return !isLeaving;
}

/** Logs out of the web service, with all windows. */
export function logOutOfService(): void {
  const systems = state.serversInfo.map(({ instance }) => instance);
  askToLogOut(systems, () => {
    publish('clearLocalStorage');
    writeList(NOTE, [true]);
    void deleteTokens();
    void leave(true);
  });
}

/** Loads what a log-out takes: whoever wants one may have no network by then. */
export const preloadLeaving = () =>
  loadPersistently(
    () => import('./leave'),
    () => true,
  );

async function leave(isFirst = false): Promise<void> {
  if (isLeaving) return;
  isLeaving = true;
  const late = await preloadLeaving();
  await late?.leave(isNoted, isFirst);
}
