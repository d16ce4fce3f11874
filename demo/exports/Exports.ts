import { randomUUID } from 'node:crypto';
import type { Export } from './Export';

/** The exports of a web service that nobody has ended. Whoever knows the id of one may ask about it. */
export class Exports {
  readonly #open = new Map<string, Export>();
  #failAt: number | undefined;

  /** @param areSlow whether each takes as long as a real one */
  constructor(private readonly areSlow: boolean) {}

  get count(): number {
    this.#dropExpired();
    return this.#open.size;
  }

  /** Gives its id. */
  open(started: Export): string {
    const id = randomUUID();
    started.failsAt = this.#failAt;
    started.isSlow = this.areSlow;
    this.#open.set(id, started);
    return id;
  }

  find(id: string): Export | undefined {
    this.#dropExpired();
    return this.#open.get(id);
  }

  end(id: string): void {
    this.#open.get(id)?.end();
    this.#open.delete(id);
  }

  /** Lets those that are open, and those to come, get no further than this part; without one, they work on. */
  failAt(part?: number): void {
    this.#failAt = part;
    for (const one of this.#open.values()) one.failsAt = part;
  }

  #dropExpired(): void {
    for (const [id, { isExpired }] of this.#open) if (isExpired) this.end(id);
  }
}
