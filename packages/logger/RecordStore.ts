import { type IDBPDatabase, openDB } from 'idb';
import type { LogRecord } from './LogRecords';

const RECORDS = 'records';
/** Milliseconds that a record waits for others, which are then written in one go. An idle phone wakes no more often. */
const WRITE_DELAY = 1000;

/** Keeps the latest records in a database of the browser. */
export class RecordStore {
  #waiting: LogRecord[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;
  #database: Promise<IDBPDatabase> | undefined;
  /** Settles with the last thing asked of the database; the next one begins then. */
  #last: Promise<unknown> = Promise.resolve();

  /** @param limit how many records are kept */
  constructor(
    private readonly name: string,
    private readonly limit: number,
  ) {
    // A phone may end the application at any time once it is out of sight. The store lives as long as the page.
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) this.#writeWaiting();
    });
  }

  append(record: LogRecord): void {
    this.#waiting.push(record);
    if (this.#waiting.length > this.limit) this.#waiting.shift();
    this.#timer ??= setTimeout(() => this.#writeWaiting(), WRITE_DELAY);
  }

  /** Oldest first. */
  readAll(): Promise<LogRecord[]> {
    this.#writeWaiting();
    return this.#use((database) => database.getAll(RECORDS));
  }

  clear(): Promise<void> {
    return this.#use((database) => {
      this.#waiting = [];
      return database.clear(RECORDS);
    });
  }

  #writeWaiting(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#use(async (database) => {
      const records = this.#waiting;
      this.#waiting = [];
      await this.#write(database, records).catch((reason) => {
        this.#waiting = [...records, ...this.#waiting];
        throw reason;
      });
    }).catch(() => {}); // the records wait for the next attempt, which comes with the next record
  }

  async #write(database: IDBPDatabase, records: readonly LogRecord[]): Promise<void> {
    const transaction = database.transaction(RECORDS, 'readwrite');
    const keys = await Promise.all(records.map((record) => transaction.store.add(record)));
    const lastKey = Number(keys.at(-1) ?? 0); // the database counts its keys up
    await transaction.store.delete(IDBKeyRange.upperBound(lastKey - this.limit));
    await transaction.done;
  }

  #use<Result>(work: (database: IDBPDatabase) => Promise<Result>): Promise<Result> {
    const result = this.#last.then(async () => {
      this.#database ??= openDB(this.name, 1, {
        upgrade: (database) => void database.createObjectStore(RECORDS, { autoIncrement: true }),
      });
      return work(await this.#database);
    });
    this.#last = result.catch(() => {
      this.#database = undefined; // a phone may cut the connection while the application sleeps
    });
    return result;
  }
}
