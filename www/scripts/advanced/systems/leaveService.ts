import { publish } from '../core/bus';
import { state } from '../state/state';
import { endAllSessions } from './endLogin';
import { deleteTokens } from './tokenVault';

/** Milliseconds that the log-in lasts on: without it, no window could end its sessions. */
const PARTING = 500;

/**
 * Prepares the log-out from the web service. It takes all windows of this browser along, since each has sessions of its own and
 * would go on showing video to whoever comes next.
 *
 * @returns what logs out
 */
export function prepareToLeave(): () => void {
  const windows = new BroadcastChannel(`logout ${location.pathname.replace(/[^/]*$/, '')}`);
  windows.onmessage = () => void leave();
  return () => {
    windows.postMessage(undefined);
    void leave();
  };
}

/** Leaves nothing of this user behind, also where the web service doesn't answer. */
async function leave(): Promise<void> {
  publish('clearLocalStorage');
  const parting = new Promise((resolve) => setTimeout(resolve, PARTING));
  await Promise.all([deleteTokens(), endAllSessions(), parting]);
  const { service } = state;
  // The web service listens to nobody without a log-in, and so this comes last.
  if (service) await new Promise<void>((resolve) => service.auth.logout(() => resolve()));
  window.location.reload();
}
