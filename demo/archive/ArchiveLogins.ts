import { randomBytes } from 'node:crypto';
import type { DemoReply, DemoRequest } from '../http';
import { Refusal } from '../Refusal';
import type { Tokens } from '../Tokens';
import { ARCHIVE_ACCOUNT } from './account';

/**
 * What a cookie needs when the page has another host name, as "localhost" has against 127.0.0.1. Not for all pages:
 * over plain HTTP, browsers take such a cookie from this machine alone.
 */
const FOR_OTHER_SITES = '; SameSite=None; Secure; Partitioned';

/** The log-ins to the cloud archive, each proved by a cookie. */
export class ArchiveLogins {
  /** Cookies know no ports: with one name for all, archives on the same host would log each other's clients out. */
  readonly #cookie = `archive-${randomBytes(4).toString('hex')}`;

  constructor(readonly tokens: Tokens) {}

  logIn({ body, incoming }: DemoRequest): DemoReply {
    if (!isAccount(body)) throw new Refusal('Invalid e-mail address or password', 401);
    const { token, expiration } = this.tokens.issue();
    const cookie = `${this.#cookie}=${token}; Path=/; Expires=${expiration.toUTCString()}; HttpOnly`;
    const reach = incoming.headers['sec-fetch-site'] === 'cross-site' ? FOR_OTHER_SITES : '';
    return { body: { message: 'Logged in' }, headers: { 'Set-Cookie': cookie + reach } };
  }

  require({ incoming }: DemoRequest): void {
    const cookies = new URLSearchParams(incoming.headers.cookie?.replaceAll('; ', '&'));
    if (!this.tokens.isValid(cookies.get(this.#cookie) ?? '')) throw new Refusal('Log-in required', 401);
  }
}

function isAccount(body: Buffer): boolean {
  try {
    const { email, password } = JSON.parse(body.toString());
    return email === ARCHIVE_ACCOUNT.email && password === ARCHIVE_ACCOUNT.password;
  } catch {
    return false; // what can't be read names nobody
  }
}
