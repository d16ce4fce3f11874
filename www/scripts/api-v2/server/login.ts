import { getWish } from '@brinmoor/chain/wish';
import { config } from '../head/config';
import { errors } from '../head/errors';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import { noteFailure, noteRefusal } from '../request/answers';
import { call, readReply } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { FailedRequest, Parameters } from '../request/Request';
import type { Sent } from '../request/reading';
import type { LoginCallback, Server } from '../Server';
import { isLoginRefused, readLoginBody, takeAnyLogin, takeLogin } from './loginReply';
import { checkerOf, closerOf } from './session';
import { findOvertaker, follow, takeTurn } from './turns';

/** The error codes of a failed log-in; every other failure has 0. */
export const serverLoginError = { invalidCredentials: 1 } as const;

/** Why a recorder has refused a log-in, where it says more than that the username or the password is wrong. */
export const getRefusalReason = ({ errorCode, errorText }: ResponseStatus): string | undefined =>
  errorCode === serverLoginError.invalidCredentials || isUsual(errorText) ? undefined : errorText;

const isUsual = (errorText: string) => errorText === GENERAL_ERROR || errorText === errors.jsonLoginFailed;

export function login(
  server: Server,
  callback: LoginCallback,
  username: string,
  password: string,
  save: boolean,
): void {
  const data = { u: username, p: password, l: 1, s: server.id, output: 'json', responseVersion: 2 };
  const { take, close } = inTurn(server, username, takeAnyLogin);
  const dismiss = (body: unknown) => void readReply(readLoginBody(body), (reply) => [close(reply)]);
  ajax(
    {
      url: server.service.url() + urls.login,
      method: 'POST',
      data: save ? { ...data, save: '1' } : data,
      rank: 'logIn',
      ...getWish(),
      dataType: 'text', // older recorders answer with a bare session id
      timeout: config.openingTimeout,
      hearLate: dismiss,
      checkService: checkerOf(server),
      success(body) {
        const reply = readLoginBody(body);
        if (reply === undefined) return callback(explainBody(body), server);
        const reading = readReply(reply, take);
        if ('results' in reading) return callback(new ResponseStatus(true), server, ...reading.results);
        if (!reading.isRefused) dismiss(body);
        const status = new ResponseStatus(false, reading.errorText);
        callback(withCode(noteRefusal(status, reading.isRefused === true)), server);
      },
      error(failed) {
        const status = explain(failed);
        noteFailure(status, failed);
        callback(status, server);
      },
    },
    server.service,
  );
}

const invalidCredentials = (isPresumed?: true) =>
  noteRefusal(
    new ResponseStatus(
      false,
      'Incorrect Username/Password.',
      serverLoginError.invalidCredentials,
      isPresumed,
    ),
    !isPresumed,
  );

/** A refusal in the usual words has a code, and one in any other words has none. */
const withCode = (status: ResponseStatus) =>
  status.errorText === errors.jsonLoginFailed ? invalidCredentials() : status;

/** A page may be the recorder's log-in page, and just as well that of a web service that restarts. */
const explainBody = (body: unknown) =>
  String(body).includes(errors.login) ? invalidCredentials() : invalidCredentials(true);

/** What a log-in reports that was refused by its HTTP status, or not answered. */
function explain(failed: FailedRequest): ResponseStatus {
  if (failed.status === 403) return invalidCredentials();
  const errorText = failed.status === 500 ? 'Internal Server Error.' : GENERAL_ERROR;
  return noteRefusal(new ResponseStatus(false, errorText), isLoginRefused(failed));
}

export function loginToken(server: Server, callback: LoginCallback, username: string, token: string): void {
  const data = { u: username, token, s: server.id };
  logIn(server, data, username, (status, newToken) => callback(status, server, newToken));
}

export function loginStoredCredentials(server: Server, callback: LoginCallback): void {
  if (!server.canAutoLogin) {
    callback(new ResponseStatus(false, 'No stored credentials available.'), server);
    return;
  }
  const data = { s: server.id, auto_login: 'true', output: 'json' };
  logIn(server, data, '', (status) => callback(withCode(status), server));
}

/** A log-in that only recorders with full replies know. */
function logIn(
  server: Server,
  data: Parameters,
  username: string,
  callback: (status: ResponseStatus, token?: string) => void,
): void {
  const { take, close } = inTurn(server, username, takeLogin);
  const checkService = checkerOf(server);
  const request = { path: urls.login, method: 'POST', data, rank: 'logIn', checkService } as const;
  const explain = ({ status }: FailedRequest) => (status === 403 ? errors.jsonLoginFailed : GENERAL_ERROR);
  call(server.service, request, callback, take, { explain, close, isRefusal: isLoginRefused });
}

/**
 * Takes over the reply to a log-in that begins now, unless it was overtaken: then its session ends at once. `close` ends that
 * of a reply that can't be used, or that nobody waits for any more.
 */
function inTurn(server: Server, username: string, takeOver: typeof takeLogin) {
  const turn = takeTurn();
  const end = closerOf(server);
  const close = ({ sessionId }: Sent) => end(sessionId);
  const take = (reply: Sent): [token?: string] => {
    const overtaker = findOvertaker(server, turn);
    if (overtaker === 'logout') throw new TypeError('logged out before the log-in was answered');
    if (overtaker === 'login') {
      close(reply);
      return [];
    }
    const token = takeOver(server, reply, username);
    follow(server, 'login', turn);
    return [token];
  };
  return { take, close };
}
