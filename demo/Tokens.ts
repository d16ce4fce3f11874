import type { Secrets } from './Secrets';

/** How long a token proves a log-in, in milliseconds. */
const LIFETIME = 60 * 60_000;

export type Token = { token: string; expiration: Date };

/** The log-ins to the web service itself, each proved by a token. */
export class Tokens {
  readonly #valid = new Map<string, Date>();

  constructor(private readonly secrets: Secrets) {}

  issue(): Token {
    const token = this.secrets.create(12);
    const expiration = new Date(Date.now() + LIFETIME);
    this.#valid.set(token, expiration);
    return { token, expiration };
  }

  isValid(token: string): boolean {
    const expiration = this.#valid.get(token);
    return expiration !== undefined && expiration.getTime() > Date.now();
  }

  countValid(): number {
    return [...this.#valid.keys()].filter((token) => this.isValid(token)).length;
  }

  revoke(token: string): void {
    this.#valid.delete(token);
  }

  revokeAll(): void {
    this.#valid.clear();
  }
}
