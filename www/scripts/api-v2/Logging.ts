/** One logged call. */
export class LogItem {
  readonly time = new Date();
  constructor(readonly args: readonly unknown[]) {}
}

type Method = 'log' | 'debug' | 'error';
type Override = (item: LogItem) => void;

/** Keeps the last records of each method in memory, and writes them out only while switched on. */
export class Logging {
  enabled = false;
  recordsToStore = 50;
  readonly #stored = new Map<Method, LogItem[]>();
  #override: Override | undefined;

  readonly log = (...args: unknown[]): void => this.#record('log', args);
  readonly debug = (...args: unknown[]): void => this.#record('debug', args);
  readonly error = (...args: unknown[]): void => this.#record('error', args);

  /** Sends every record that is written out to `override` instead of the console. */
  applyOverride(override: Override): void {
    if (this.#override) {
      logger.main.debug('Overriding existing logging callback.', this.#override, override);
    }
    this.#override = override;
  }

  removeOverride(): void {
    if (!this.#override) logger.main.debug('Removing logging callback with none applied.');
    this.#override = undefined;
  }

  /** The most recent records of one method, oldest first. */
  storedLogs(method: Method, numRecords = this.recordsToStore): LogItem[] {
    const stored = this.#stored.get(method);
    if (!stored) return [];
    if (numRecords > this.recordsToStore) {
      logger.main.debug('More records requested than max stored.', numRecords, this.recordsToStore);
    }
    return lastOf(stored, Math.min(numRecords, this.recordsToStore));
  }

  #record(method: Method, args: unknown[]): void {
    const item = new LogItem(args);
    this.#stored.set(method, lastOf([...(this.#stored.get(method) ?? []), item], this.recordsToStore));
    if (!this.enabled) return;
    if (this.#override) this.#override(item);
    // biome-ignore lint/suspicious/noConsole: writing to the console is what this logger is switched on for
    else console[method](...args);
  }
}

/** `slice(-0)` would be the whole list. */
const lastOf = <Item>(items: readonly Item[], count: number): Item[] =>
  items.slice(Math.max(0, items.length - count));

export const logger = { main: new Logging() };

/** Logs through the main logger; a plain function, so it can be handed on. */
export const log = logger.main.log;
