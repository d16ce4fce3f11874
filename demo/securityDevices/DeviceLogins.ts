import type { Secrets } from '../Secrets';
import type { DeviceUser, SecurityDevice } from '../site/securityDevices';

type DeviceLogin = {
  device: SecurityDevice;
  user: DeviceUser;
  /** The recorder's session, or its id, for which it was made. The log-in outlives that session. */
  s: string;
  expiration: Date;
};

const HOUR = 60 * 60_000;

/** Milliseconds that a log-in lasts at most, and where the client doesn't say how long. */
const LONGEST = 30 * 24 * HOUR;
const USUAL = 12 * HOUR;

/** Who is logged in to which security device, each proved by a token. */
export class DeviceLogins {
  readonly #open = new Map<string, DeviceLogin>();

  constructor(private readonly secrets: Secrets) {}

  /** Each session has one log-in to a device: a new one ends the one before. */
  open(device: SecurityDevice, user: DeviceUser, s: string, wanted?: Date) {
    for (const [token, login] of this.#open) {
      if (login.device === device && login.s === s) this.#open.delete(token);
    }
    const token = this.secrets.create(16);
    const now = Date.now();
    const expiration = new Date(Math.min(wanted?.getTime() ?? now + USUAL, now + LONGEST));
    this.#open.set(token, { device, user, s, expiration });
    return { token, expiration };
  }

  /** Whose log-in a token proves, while it does. */
  userOf(token: string, device: SecurityDevice): DeviceUser | undefined {
    const login = this.#open.get(token);
    return login?.device === device && login.expiration.getTime() > Date.now() ? login.user : undefined;
  }

  /** Whether there was such a log-in, be it an expired one. */
  close(token: string, device: SecurityDevice): boolean {
    return this.#open.get(token)?.device === device && this.#open.delete(token);
  }

  endOn(device: SecurityDevice): void {
    for (const [token, login] of this.#open) if (login.device === device) this.#open.delete(token);
  }

  countValid(): number {
    return [...this.#open.values()].filter(({ expiration }) => expiration.getTime() > Date.now()).length;
  }
}
