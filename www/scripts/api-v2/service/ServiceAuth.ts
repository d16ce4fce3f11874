import { serviceAuthTypes } from '../head/serviceAuthTypes';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, type CallOptions, call, type ServiceRequest } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { FailedRequest } from '../request/Request';
import { recordOf, type Sent, textOf, timeOf } from '../request/reading';
import type { Service } from '../Service';
import { serverLoginError } from '../server/login';
import { isOwnOrigin } from './address';

export type ServiceAuthInfo = { url?: string };

const readInfo = recordOf({ url: textOf });

/** Is answered without a log-in. */
const TYPE_REQUEST: ServiceRequest = {
  path: urls.auth,
  data: { output: 'json' },
  rank: 'load',
  isQuestion: true,
};

/** The log-in to a web service itself. It is held in memory only. */
export class ServiceAuth {
  token: string;
  /** Called whenever a request is refused for want of a log-in, to this web service or to something behind or before it. */
  onUnauthorized: (() => void) | undefined;
  /** Called whenever nothing comes back, or something else than an answer, as where the log-in to a proxy has ended. */
  onLost: (() => void) | undefined;
  /** Another one after each `forget`: whoever began to log in before it comes too late. */
  #period = {};
  /** The log-out under way, and the token that it ends: whoever logs in meanwhile needs another one. */
  #farewell: { token: string } | undefined;

  /** @param token taken from the page's cookies when it is not given */
  constructor(
    readonly service: Service | null = null,
    /** One of `serviceAuthTypes`, or whatever else the web service named. */
    public type: string = serviceAuthTypes.unknown,
    public info: ServiceAuthInfo = {},
    token?: string,
    /** Null for a token without a known end. */
    public expirationDate: Date | null = null,
  ) {
    this.token = token ?? (!service || isOwnOrigin(service.url()) ? tokenOf(document.cookie) : '');
  }

  isAuthenticated(): boolean {
    return this.token !== '' && (!this.expirationDate || this.expirationDate.getTime() > Date.now());
  }

  /** Which log-in the web service asks for; asked until it named one. */
  getType(callback: Callback<[type: string, info: ServiceAuthInfo]>): void {
    if (this.type !== serviceAuthTypes.unknown) {
      callback(new ResponseStatus(true), this.type, this.info);
      return;
    }
    this.#call(TYPE_REQUEST, callback, ({ type, info }) => {
      this.type = textOf(type) ?? '';
      this.info = readInfo(info) ?? {};
      return [this.type, this.info];
    });
  }

  /** Logs in, unless a token is held that is known to be valid still. A refusal has the code `invalidCredentials`. */
  authenticate(
    callback: Callback<[token: string, expirationDate: Date | null]>,
    username: string,
    password: string,
  ): void {
    if (this.expirationDate && this.isAuthenticated() && this.#farewell?.token !== this.token) {
      callback(new ResponseStatus(true), this.token, this.expirationDate);
      return;
    }
    const checkService: ServiceRequest['checkService'] = (onAnswer) =>
      this.#call(TYPE_REQUEST, onAnswer, () => []);
    const data = { username, password };
    const request = { path: urls.auth, method: 'POST', data, rank: 'logIn', checkService } as const;
    const period = this.#period;
    const read = ({ token, expiration }: Sent): [string, Date | null] => {
      const newToken = textOf(token);
      if (!newToken || this.#period !== period)
        throw new TypeError('a log-in that somebody wants was expected');
      const end = timeOf(expiration) ?? null;
      this.token = newToken;
      // One that has passed already was named by another clock than ours, which can't tell when it comes.
      this.expirationDate = end && end.getTime() > Date.now() ? end : null;
      return [this.token, end];
    };
    const reach = this.service?.keepInReach();
    const close = ({ token }: Sent) => {
      const unwanted = textOf(token);
      if (reach && unwanted) Object.assign(reach().auth, { token: unwanted }).logout();
    };
    const isRefusal = ({ status }: FailedRequest) => status === 401 || status === 403;
    this.#call(request, callback, read, {
      refusalCode: serverLoginError.invalidCredentials,
      isRefusal,
      close,
    });
  }

  /** Ends the log-in. Its kind stays known, and so does where to log in again. */
  logout(callback?: Callback): void {
    const farewell = { token: this.token };
    this.#farewell = farewell;
    const report: Callback = (status) => {
      if (this.#farewell === farewell) this.#farewell = undefined;
      callback?.(status);
    };
    this.#call({ path: urls.authLogout, method: 'POST', outlivesPage: true }, report, () => {
      if (this.token !== farewell.token) return []; // by now a new log-in may hold
      this.token = '';
      this.expirationDate = null;
      return [];
    });
  }

  /** Drops the log-in, and one that is still under way. The web service is told nothing. */
  forget(): void {
    this.#period = {};
    this.token = '';
    this.expirationDate = null;
  }

  #call<Results extends readonly unknown[] | []>(
    request: ServiceRequest,
    callback: Callback<Results> | undefined,
    read: (reply: Sent) => Results,
    options?: CallOptions<Results>,
  ): void {
    if (this.service) call(this.service, request, callback, read, options);
    else (callback as Callback | undefined)?.(new ResponseStatus(false, GENERAL_ERROR));
  }
}

function tokenOf(cookies: string): string {
  const own = cookies.split(';').map((cookie) => cookie.trim());
  return own.findLast((cookie) => cookie.startsWith('token='))?.slice('token='.length) ?? '';
}
