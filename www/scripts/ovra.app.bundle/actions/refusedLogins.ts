import { isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import type { Source } from '../types/Source';

type Login = { username: string; password: string };
type Refusal = { login: Login; status: KZWEB2.ResponseStatus };

/** What a web service and its recorders have refused in this run. */
const refusals = new WeakMap<KZWEB2.Service, Map<Source, Refusal>>();

function refusalsAround(source: Source): Map<Source, Refusal> {
  const service = source instanceof KZWEB2.Server ? source.service : source;
  const known = refusals.get(service) ?? new Map<Source, Refusal>();
  refusals.set(service, known);
  return known;
}

export const isRefusal = (status?: KZWEB2.ResponseStatus): boolean =>
  status?.errorCode === KZWEB2.serverLoginError.invalidCredentials;

export const hasRefusedLogin = (source: Source): boolean => refusalsAround(source).has(source);

/**
 * Sends a log-in, unless the same one was refused before: then that refusal is reported again. Every further try
 * would bring the account nearer to being locked.
 */
export function sendUnlessRefused(
  source: Source,
  login: Login,
  send: (callback: KZWEB2.Callback) => void,
  report: KZWEB2.Callback,
): void {
  const known = refusalsAround(source);
  const earlier = known.get(source);
  if (earlier && isEqual(earlier.login, login)) {
    report(earlier.status);
    return;
  }
  known.delete(source);
  send((status) => {
    if (isRefusal(status)) known.set(source, { login, status });
    report(status);
  });
}

/** For when the user saves a log-in or asks to connect. What is done to a web service counts for its recorders too. */
export function allowLoginAgain(source: Source): void {
  if (source instanceof KZWEB2.Server) refusalsAround(source).delete(source);
  else refusals.delete(source);
}
