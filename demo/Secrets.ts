import { randomBytes } from 'node:crypto';
import { ARCHIVE_ACCOUNT } from './archive/account';
import type { DemoRequest } from './http';
import { STREAM_PASSWORD } from './site/depot/ipDevices';
import { deviceTypes } from './site/deviceTypes';

/** The parameters in which clients send passwords, right and wrong ones. Access codes are like ordinary numbers. */
const PASSWORDS = ['p', 'password', 'rvwPassword', 'powerUserPassword', 'privateKey'];

/** All that clients prove themselves with, and should tell nobody else. */
export class Secrets {
  /** Recorders tell their clients the way into the cloud archive, and into devices that are new. */
  readonly #known = new Set<string>([
    ARCHIVE_ACCOUNT.password,
    STREAM_PASSWORD,
    ...deviceTypes.flatMap(({ defaultPassword }) => defaultPassword || []),
  ]);

  /** Makes one of so many random bytes. */
  create(length: number): string {
    const secret = randomBytes(length).toString('hex');
    this.remember(secret);
    return secret;
  }

  remember(secret: string): void {
    this.#known.add(secret);
  }

  rememberPasswords({ data }: DemoRequest): void {
    for (const name of PASSWORDS) {
      const password = data.get(name);
      if (password) this.remember(password);
    }
    const [, inAddress] = data.get('host')?.match(/\/\/[^/]*?:([^/]+)@/) ?? [];
    if (inAddress) this.remember(inAddress);
  }

  list(): string[] {
    return [...this.#known];
  }
}
