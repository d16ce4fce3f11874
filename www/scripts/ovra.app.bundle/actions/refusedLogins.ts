import { delay, isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { createSignal } from '../libs/flux/createSignal';
import type { Peer } from '../types/Peer';
import { addFarewell } from './farewells';
import { tryOnceMore } from './lookFor';
import { watchUse } from './outdatedCalls';
import { isRightService } from './proofs';

/**
 * Milliseconds that a log-in waits for the same one that is under way. One that a dead spot has swallowed fails only
 * by its time-out, and the step that waits must have time left for the repeat.
 */
const PATIENCE = 5000;

type Login = { username: string; password: string };
type Attempt =
  | { state: 'underWay'; login: Login; outcome: Promise<KZWEB2.ResponseStatus> }
  | { state: 'refused'; login: Login; status: KZWEB2.ResponseStatus };

/** What a web service and its recorders have refused in this run, or may be about to. */
const attempts = new WeakMap<KZWEB2.Service, Map<Peer, Attempt>>();

const serviceOf = (peer: Peer) => (peer instanceof KZWEB2.Server ? peer.service : peer);

function attemptsAround(peer: Peer): Map<Peer, Attempt> {
  const service = serviceOf(peer);
  const known = attempts.get(service) ?? new Map<Peer, Attempt>();
  attempts.set(service, known);
  return known;
}

/** Tells of each refusal, and when it doesn't count any more. */
const signal = createSignal();

function note(peer: Peer, attempt?: Attempt): void {
  const known = attemptsAround(peer);
  const isNews = [known.get(peer), attempt].some((each) => each?.state === 'refused');
  if (attempt) known.set(peer, attempt);
  else known.delete(peer);
  if (isNews) signal.announce();
}

/** The refusal that holds back the log-in to a web service or a recorder, if there is one. */
export function getRefusal(peer: Peer): KZWEB2.ResponseStatus | undefined {
  signal.noteRead();
  const attempt = attemptsAround(peer).get(peer);
  return attempt?.state === 'refused' ? attempt.status : undefined;
}

export const hasRefusedLogin = (peer: Peer): boolean => getRefusal(peer) !== undefined;

/**
 * Sends a log-in to the right web service alone, and not if the same one was refused before: then that refusal is reported again.
 * Every further try would bring the account nearer to being locked. So the same one that is still under way is waited for, and
 * repeated only if it brings no verdict.
 */
export async function sendUnlessRefused(
  peer: Peer,
  login: Login,
  send: (callback: KZWEB2.Callback) => void,
  report: KZWEB2.Callback,
): Promise<void> {
  const isStillInUse = watchUse(peer);
  const findSame = () => {
    const attempt = attemptsAround(peer).get(peer);
    return isEqual(attempt?.login, login) ? attempt : undefined;
  };
  // That may take long, and others may want the same log-in meanwhile.
  const isFound = findSame() !== undefined || (await isRightService(serviceOf(peer)));
  if (!isStillInUse()) return;
  const earlier = findSame();
  if (earlier?.state === 'refused') {
    report(earlier.status);
  } else if (!isFound) {
    report(silence);
  } else if (!earlier) {
    sendAndRemember(peer, login, send, report);
  } else {
    const status = await Promise.race([earlier.outcome, delay(PATIENCE)]);
    if (!isStillInUse()) return;
    if (status && (status.success || isRefusal(status))) return report(status);
    if (attemptsAround(peer).get(peer) === earlier) note(peer);
    tryOnceMore(peer);
    return sendUnlessRefused(peer, login, send, report);
  }
}

function sendAndRemember(
  peer: Peer,
  login: Login,
  send: (callback: KZWEB2.Callback) => void,
  report: KZWEB2.Callback,
): void {
  const attempt: Attempt = { state: 'underWay', login, outcome: new Promise(send) };
  note(peer, attempt);
  addFarewell('', attempt.outcome); // what it opens after the page has gone, nobody would end
  attempt.outcome.then((status) => {
    if (attemptsAround(peer).get(peer) === attempt) {
      note(peer, isRefusal(status) ? { state: 'refused', login, status } : undefined);
    }
    report(status);
  });
}

const silence = new KZWEB2.ResponseStatus(false, 'The web service is out of reach.');

/** For another try that the user hasn't asked for. What the recorders of a web service have refused still counts. */
export const forgetRefusal = (peer: Peer): void => note(peer);

/** For when the user saves a log-in or asks to connect. What is done to a web service counts for its recorders too. */
export function allowLoginAgain(peer: Peer): void {
  if (peer instanceof KZWEB2.Server) forgetRefusal(peer);
  else {
    attempts.delete(peer);
    signal.announce();
  }
}
