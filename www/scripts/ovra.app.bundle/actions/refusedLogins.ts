import { delay, isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { isRefusal as isRefusedReply } from '../../api-v2/request/answers';
import type { Source } from '../types/Source';
import { addFarewell } from './farewells';
import { watchUse } from './outdatedCalls';
import { withProof } from './proofs';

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
const attempts = new WeakMap<KZWEB2.Service, Map<Source, Attempt>>();

function attemptsAround(source: Source): Map<Source, Attempt> {
  const service = source instanceof KZWEB2.Server ? source.service : source;
  const known = attempts.get(service) ?? new Map<Source, Attempt>();
  attempts.set(service, known);
  return known;
}

/** Whether a log-in was refused, in whatever words. */
export const isRefusal = (status?: KZWEB2.ResponseStatus): boolean =>
  status !== undefined &&
  !status.isPresumed &&
  (status.errorCode === KZWEB2.serverLoginError.invalidCredentials || isRefusedReply(status));

/** The refusal that holds back the log-in to a web service or a recorder, if there is one. */
export function getRefusal(source: Source): KZWEB2.ResponseStatus | undefined {
  const attempt = attemptsAround(source).get(source);
  return attempt?.state === 'refused' ? attempt.status : undefined;
}

export const hasRefusedLogin = (source: Source): boolean => getRefusal(source) !== undefined;

/**
 * Sends a log-in, unless the same one was refused before: then that refusal is reported again. Every further try
 * would bring the account nearer to being locked. So the same one that is still under way is waited for, and
 * repeated only if it brings no verdict.
 */
export function sendUnlessRefused(
  source: Source,
  login: Login,
  send: (callback: KZWEB2.Callback) => void,
  report: KZWEB2.Callback,
): void {
  const known = attemptsAround(source);
  const earlier = known.get(source);
  if (!earlier || !isEqual(earlier.login, login)) {
    sendAndRemember(source, login, send, report);
  } else if (earlier.state === 'refused') {
    report(earlier.status);
  } else {
    const isStillInUse = watchUse(source);
    Promise.race([earlier.outcome, delay(PATIENCE)]).then((status) => {
      if (!isStillInUse()) return;
      if (status && (status.success || isRefusal(status))) return report(status);
      if (known.get(source) === earlier) known.delete(source);
      sendUnlessRefused(source, login, send, report);
    });
  }
}

function sendAndRemember(
  source: Source,
  login: Login,
  send: (callback: KZWEB2.Callback) => void,
  report: KZWEB2.Callback,
): void {
  const known = attemptsAround(source);
  const service = source instanceof KZWEB2.Server ? source.service : source;
  const outcome = withProof(service, () => new Promise<KZWEB2.ResponseStatus>(send));
  const attempt: Attempt = { state: 'underWay', login, outcome: outcome.then((status) => status ?? silence) };
  known.set(source, attempt);
  addFarewell('', attempt.outcome); // what it opens after the page has gone, nobody would end
  attempt.outcome.then((status) => {
    if (known.get(source) === attempt) {
      if (isRefusal(status)) known.set(source, { state: 'refused', login, status });
      else known.delete(source);
    }
    report(status);
  });
}

const silence = new KZWEB2.ResponseStatus(false, 'The web service is out of reach.');

/** For when the user saves a log-in or asks to connect. What is done to a web service counts for its recorders too. */
export function allowLoginAgain(source: Source): void {
  if (source instanceof KZWEB2.Server) attemptsAround(source).delete(source);
  else attempts.delete(source);
}
