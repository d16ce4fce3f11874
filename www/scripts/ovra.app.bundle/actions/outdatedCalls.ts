import type * as KZWEB2 from '../../api-v2';
import { type Peer, withOwner } from '../types/Peer';

/** How often each web service and each recorder has been taken out of use. */
const endings = new WeakMap<Peer, number>();

/** From now on, nobody hears the answers to what a web service and its recorders, or one recorder, were asked. */
export function outdateCalls(peer: Peer): void {
  endings.set(peer, (endings.get(peer) ?? 0) + 1);
}

/** Gives a way to ask later whether a web service or a recorder has stayed in use all the time since now. */
export function watchUse(peer: Peer): () => boolean {
  const peers = withOwner(peer);
  const before = peers.map((each) => endings.get(each));
  return () => peers.every((each, index) => endings.get(each) === before[index]);
}

/**
 * Wraps what takes the answer to a call that begins now: it is left alone when the peer has been taken out of use
 * meanwhile, as it is before every change of its settings. The new password must not go to an address that the old
 * host has named, and a recorder that is switched off must not be listed with cameras.
 */
export function unlessOutdated<Answer extends readonly unknown[]>(
  peer: Peer,
  take: (...answer: Answer) => void,
): (...answer: Answer) => void {
  const isStillInUse = watchUse(peer);
  return (...answer) => {
    if (isStillInUse()) take(...answer);
  };
}

/** The same for a question about a recorder's session: the answer says nothing of one that has replaced it since. */
export function unlessSessionChanged<Answer extends readonly unknown[]>(
  server: KZWEB2.Server,
  take: (...answer: Answer) => void,
): (...answer: Answer) => void {
  const { sessionId } = server;
  return (...answer) => {
    if (server.sessionId === sessionId) take(...answer);
  };
}

/** Gives a way to ask later whether the log-ins to a recorder and to its web service are still those of now. */
export function watchLogin(server: KZWEB2.Server): () => boolean {
  const { sessionId, service } = server;
  const { token } = service.auth;
  return () => server.sessionId === sessionId && service.auth.token === token;
}
