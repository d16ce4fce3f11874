import type { Callback } from '../request/call';
import type { Service } from '../Service';
import { isOwnOrigin } from './address';

/** The kinds of log-in that a web service may ask for, apart from those of its recorders. */
export const serviceAuthTypes = {
  /** Not yet asked. */
  unknown: '',
  none: 'none',
  /** Through the Tessaly Manager; `info.url` is the address where it logs users in. */
  qdm: 'qdm',
} as const;

export type ServiceAuthInfo = { url?: string };

/** The log-in to a web service itself. It is held in memory only. */
export class ServiceAuth {
  token: string;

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

  getType(_callback: Callback<[type: string, info: ServiceAuthInfo]>): void {
    throw new Error('not built yet');
  }

  authenticate(
    _callback: Callback<[token: string, expirationDate: Date | null]>,
    _username: string,
    _password: string,
  ): void {
    throw new Error('not built yet');
  }

  logout(_callback?: Callback): void {
    throw new Error('not built yet');
  }
}

function tokenOf(cookies: string): string {
  const own = cookies.split(';').map((cookie) => cookie.trim());
  return own.findLast((cookie) => cookie.startsWith('token='))?.slice('token='.length) ?? '';
}
