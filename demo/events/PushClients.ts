import type { Secrets } from '../Secrets';
import type { PushClient } from '../steering';

/** The devices that want to be notified, by their client ids. */
export class PushClients {
  readonly #clients = new Map<string, PushClient>();

  constructor(private readonly secrets: Secrets) {}

  /** The same device stays the same client. */
  register(type: number, token: string): PushClient {
    const known = this.list().find((client) => client.token === token);
    if (known) return known;
    const client = { id: this.secrets.create(8), type, token, links: [], rules: [] };
    this.#clients.set(client.id, client);
    return client;
  }

  find(id: string | null): PushClient | undefined {
    return this.#clients.get(id ?? '');
  }

  remove(id: string): void {
    this.#clients.delete(id);
  }

  list(): PushClient[] {
    return [...this.#clients.values()];
  }

  /** As a web service does that has lost its memory. */
  forgetAll(): void {
    this.#clients.clear();
  }
}
