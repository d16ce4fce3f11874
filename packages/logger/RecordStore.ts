import { answerTo, change, openDatabase } from './database';
import type { LogRecord } from './LogRecords';

const RECORDS = 'records';
/** Milliseconds that a record waits for others, which are then written in one go. An idle phone wakes no more often. */
const WRITE_DELAY = 1000;

/** Keeps the latest records in a database of the browser. */
export class RecordStore {
  #waiting: LogRecord[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;
  #database: Promise<IDBDatabase> | undefined;
  /** Of the latest record that this page has written. The database counts its keys up. */
  #lastKey = 0;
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
  async readAll(): Promise<LogRecord[]> {
    this.#writeWaiting();
    const records = await this.#use(async (store) => {
      const written: LogRecord[] = await answerTo(store.getAll());
      return [...written, ...this.#waiting]; // a full disk takes no more, and can still be read
    });
    return records.slice(-this.limit);
  }

  clear(): Promise<void> {
    return this.#use((store) => {
      this.#waiting = [];
      return answerTo(store.clear());
    });
  }

  #writeWaiting(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    if (this.#waiting.length === 0) return;
    let records: LogRecord[] = [];
    this.#use(async (store) => {
      records = this.#waiting;
      this.#waiting = [];
      const keys = records.map((record) => answerTo(store.add(record)));
      // By the keys that were known before, since there is no waiting for the new ones: a few more stay until the next time.
      const excess = answerTo(
        store.delete(IDBKeyRange.upperBound(this.#lastKey + records.length - this.limit)),
      );
      const [written] = await Promise.all([Promise.all(keys), excess]); // a full disk refuses both
      this.#lastKey = Number(written.at(-1) ?? this.#lastKey);
    }).catch(() => {
      this.#waiting = [...records, ...this.#waiting]; // for the next attempt, which comes with the next record
    });
  }

  /**
   * Does some work in a transaction of its own, once all before it is done. It must ask for all that it wants at once:
   * the browser may freeze the page at any moment, and a transaction that waited for the page would then keep every
   * other page from the log. Committed here, it ends by itself.
   */
  #use<Result>(work: (store: IDBObjectStore) => Promise<Result>): Promise<Result> {
    const result = this.#last.then(async () => {
      this.#database ??= openDatabase(this.name, (database) =>
        database.createObjectStore(RECORDS, { autoIncrement: true }),
      );
      return change(await this.#database, RECORDS, (store) => {
        const asked = work(store);
        store.transaction.commit();
        return asked;
      });
    });
    this.#last = result.catch(() => {
      this.#database = undefined; // a phone may cut the connection while the application sleeps
    });
    return result;
  }
}
