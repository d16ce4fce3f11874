import type * as KZWEB2 from '../../api-v2';
import { getServerKey, isOwnedBy } from '../types/StoreUtils';
import { addFarewell } from './farewells';

/*
 * What searches have open on the web services: each has a session beside the log-in to the recorder, and lives on until
 * that is ended. Whoever opens one says by a signal when it is over. Each is ended once, whatever happens first.
 */

/** The second kind serves timelines and single pictures. */
export type SearchSession = KZWEB2.Search | KZWEB2.Metadata;

/** The recorder under the session. */
const open = new Map<SearchSession, KZWEB2.Server>();

/** What a web service hasn't heard of, with the host that it was meant for. */
const lost = new Map<KZWEB2.Server, string>();

/** Ends a session with the signal: at once where it has come too late. */
export function holdSearchSession(session: SearchSession, signal: AbortSignal): void {
  const id = 'searchId' in session ? session.searchId : session.sessionId;
  if (!session.server || !id) return; // older web services open none for a timeline
  open.set(session, session.server.withSession(id));
  const end = () => endSearchSession(session);
  if (signal.aborted) end();
  else signal.addEventListener('abort', end, { once: true });
}

export const isSearchSessionOpen = (session: SearchSession): boolean => open.has(session);

/** @param sessionId that of the search, under which also its digital-PTZ views are known */
export const isSearchOpen = (sessionId: string): boolean =>
  [...open.values()].some((server) => server.sessionId === sessionId);

export function endSearchSession(session: SearchSession): void {
  const server = open.get(session);
  if (!server) return;
  open.delete(session);
  const host = server.service.hostUrl;
  logOut(server, () => lost.set(server, host));
}

/** @param ownerKey that of a recorder or a web service */
export function endSearchSessions(ownerKey: string): void {
  for (const [session, server] of open) {
    if (isOwnedBy(getServerKey(server), [ownerKey])) endSearchSession(session);
  }
}

/** Tries the log-outs that were lost once more. For when a recorder can be reached again. */
export function repeatLostLogOuts(recorder: KZWEB2.Server): void {
  for (const [server, host] of lost) {
    if (getServerKey(server) !== getServerKey(recorder)) continue;
    lost.delete(server);
    if (server.service.hostUrl === host) logOut(server);
  }
}

function logOut(server: KZWEB2.Server, onLost?: () => void): void {
  const answered = new Promise<void>((resolve) => {
    server.endSession(({ success }) => {
      if (!success) onLost?.();
      resolve();
    });
  });
  addFarewell(getServerKey(server), answered);
}
