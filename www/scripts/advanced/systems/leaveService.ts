import { loadPersistently, loadQuietly } from '../kit/loadLate';
import { reloadAnyway } from './askToLogOut';
import { LOGOUT, NEWCOMER, readList, USER } from './localStore';

const isNoted = () => readList(LOGOUT).length > 0;

const importPartings = () => import('./partings');

/** Loads what the end of a log-in takes, and a log-out: whoever wants one may have no network by then. */
export const loadPartings = () => loadPersistently(importPartings);

let isLeaving = false;

/**
 * All windows of this browser go along with a log-out for as long as it is noted, since each has sessions of its own and would
 * go on showing video to whoever comes next. One that has slept finds no note any more, and leaves the next log-in alone. Where
 * somebody else has logged in without a log-out before, each begins anew for them.
 */
addEventListener('storage', ({ key, oldValue, newValue }) => {
  if (!newValue) return;
  if (key === LOGOUT && isNoted()) void leave();
  else if (key === LOGOUT || (key === USER && oldValue)) reloadAnyway();
});

/** Whether the page may start. A log-out that is yet to be made comes first. */
export function mayStart(): boolean {
  if (isNoted()) void leave();
  return !isLeaving;
}

/** Hears who has logged in to the web service since the last time. For somebody else the page begins anew, and this never ends. */
export async function hearOfLogin(): Promise<void> {
  if (readList(NEWCOMER).length > 0) await (await loadPartings())?.hearOfLogin();
}

/** Logs out of the web service, with all windows. */
export const logOutOfService = async (): Promise<void> =>
  (await loadPartings())?.askToLeave(() => void leave(true));

/** Leads to the log-in once that to the web service has ended. Each request that is refused for it calls this. */
export const returnToLogin = async (): Promise<void> => (await loadQuietly(importPartings))?.returnToLogin();

async function leave(isFirst = false): Promise<void> {
  if (isLeaving) return;
  isLeaving = true;
  await (await loadPartings())?.leave(isNoted, isFirst);
}
