import { waitForTriggers } from '../../api-v2/events/TriggerSwitch';
import type { Server } from '../../api-v2/Server';
import type { SystemRecord } from '../core/records';
import { getServersList } from '../state/queries';
import { endMoves, stopMoves } from './endMoves';
import { endOpenSessions } from './openSessions';

/** Milliseconds that a session stays open for what it still has to switch or stop. */
const PATIENCE = 5000;

/** Milliseconds that a page waits for the end of its sessions before it goes. */
const LAST_PATIENCE = 2000;

/** The sessions that end as soon as their soft triggers are off and their cameras stand still, each under a copy of its system. */
const ending = new Set<Server>();

/**
 * Logs out of a system. Here the log-in is forgotten at once, and the web service hears of it when the system's soft
 * triggers have been switched, its cameras stopped and its searches ended, since they can't be without the session.
 */
export function endLogin({ server, triggers }: SystemRecord): void {
  const hasEnded = endOpenSessions(server.id);
  const hasStopped = new Promise<void>((resolve) => endMoves(server, resolve));
  const session = server.isLoggedIn() && server.withSession(server.sessionId);
  server.forgetLogin();
  if (!session) return;
  for (const trigger of triggers) trigger.server = session; // a switch may still wait for the one before it
  ending.add(session);
  const end = () => {
    clearTimeout(timer);
    if (ending.delete(session)) session.endSession();
  };
  const timer = setTimeout(end, PATIENCE);
  void Promise.all([waitForTriggers(server), hasStopped, hasEnded]).then(end);
}

/**
 * Stops all cameras and ends every session, in requests that outlive the page. Resolves when they have been answered, or after
 * a moment. Where a camera was moving until now and the page goes, its session is left to end by itself: a log-out could
 * overtake the stop.
 */
export async function endAllSessions(): Promise<void> {
  stopMoves();
  const haveEnded = endOpenSessions();
  const loggedIn = getServersList().filter((server) => server.isLoggedIn());
  const answers = [...loggedIn, ...ending].map(
    (server) => new Promise<void>((resolve) => endMoves(server, () => server.endSession(() => resolve()))),
  );
  ending.clear();
  await Promise.race([
    Promise.all([haveEnded, ...answers]),
    new Promise((resolve) => setTimeout(resolve, LAST_PATIENCE)),
  ]);
}
