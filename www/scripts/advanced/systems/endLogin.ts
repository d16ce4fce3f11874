import { waitForTriggers } from '../../api-v2/events/TriggerSwitch';
import type { Server } from '../../api-v2/Server';
import type { SystemRecord } from '../core/records';
import { getServersList } from '../state/queries';

/** Milliseconds that a session stays open for its soft triggers to be switched off, and that its end is waited for. */
const PATIENCE = 2000;

/** The sessions that end as soon as their soft triggers are off, each under a copy of its system. */
const ending = new Set<Server>();

/**
 * Logs out of a system. Here the log-in is forgotten at once, and the web service hears of it when the system's soft
 * triggers have been switched, since they can't be without the session.
 */
export function endLogin({ server, triggers }: SystemRecord): void {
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
  void waitForTriggers(server).then(end);
}

/** Ends every session, in requests that outlive the page. Resolves when they have been answered, or after a moment. */
export async function endAllSessions(): Promise<void> {
  const loggedIn = getServersList().filter((server) => server.isLoggedIn());
  const answers = [...loggedIn, ...ending].map(
    (server) => new Promise<void>((resolve) => server.endSession(() => resolve())),
  );
  ending.clear();
  await Promise.race([Promise.all(answers), new Promise((resolve) => setTimeout(resolve, PATIENCE))]);
}
