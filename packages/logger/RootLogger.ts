import { Logger } from './Logger';
import { LogLevel } from './LogLevel';
import { LogRecords } from './LogRecords';
import { RecordStore } from './RecordStore';
import { textOf } from './textOf';

type Options = {
  /** The name of the database that holds the records, and the key of the chosen level in local storage. */
  storage?: string;
  /** How many records are kept. */
  limit?: number;
};

/** The logger of an application: makes the named ones, and holds what they share. */
export class RootLogger extends Logger {
  readonly #storage: string;
  readonly #records: RecordStore;
  #level: LogLevel;

  /** @param name stands at the records that the root logger writes itself */
  constructor(name: string, { storage = 'log', limit = 5000 }: Options = {}) {
    super(name, (...call) => this.#record(...call));
    this.#storage = storage;
    this.#records = new RecordStore(storage, limit);
    this.#level = readLevel(storage);
  }

  getLogger(name: string): Logger {
    return new Logger(name, (...call) => this.#record(...call));
  }

  getLevel(): LogLevel {
    return this.#level;
  }

  /** Less detailed calls of all loggers are dropped from now on, and after a restart. */
  setLevel(level: LogLevel): void {
    this.#level = level;
    try {
      localStorage.setItem(this.#storage, String(level));
    } catch {
      // Without local storage the level holds until the page is loaded again.
    }
  }

  /**
   * Their text is the log for support. Fails when the records cannot be read.
   *
   * @param about what the text begins with, a line for each: the records of the start may be gone, or never have been written
   */
  async getRecords(about: readonly string[] = []): Promise<LogRecords> {
    return new LogRecords(await this.#records.readAll(), about.map(textOf));
  }

  /** Removes every record. */
  reset(): Promise<void> {
    return this.#records.clear();
  }

  #record(level: LogLevel, name: string, values: readonly unknown[]): void {
    if (level < this.#level) return;
    this.#records.append({ time: Date.now(), level, name, values: values.map(textOf) });
  }
}

function readLevel(key: string): LogLevel {
  try {
    const stored = Number(localStorage.getItem(key));
    return Object.values(LogLevel).find((level) => level === stored) ?? LogLevel.INFO;
  } catch {
    return LogLevel.INFO; // the user has forbidden local storage
  }
}
