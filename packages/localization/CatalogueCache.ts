/*
 * Stores catalogue files as raw JSON text by language tag, in IndexedDB or in localStorage, so
 * that a start can do without the server. A language that was never put reads as undefined, which
 * the loader takes as a miss.
 */
import { answerTo, change, openDatabase } from '@brinmoor/logger/database';

/** Keeps catalogue files by language tag. */
export type CatalogueCache = {
  get(language: string): Promise<string | undefined>;
  put(language: string, json: string): Promise<void>;
  clear(): Promise<void>;
};

const CATALOGUES = 'catalogues';

export class IndexedDbCache implements CatalogueCache {
  #database: Promise<IDBDatabase> | undefined;

  constructor(private readonly name: string) {}

  async get(language: string): Promise<string | undefined> {
    const database = await this.#open();
    return answerTo(database.transaction(CATALOGUES).objectStore(CATALOGUES).get(language));
  }

  async put(language: string, json: string): Promise<void> {
    await change(await this.#open(), CATALOGUES, (store) => answerTo(store.put(json, language)));
  }

  async clear(): Promise<void> {
    await change(await this.#open(), CATALOGUES, (store) => answerTo(store.clear()));
  }

  #open(): Promise<IDBDatabase> {
    // Keeps the promise, not the database, so calls that overlap share one opening. The store has
    // no key path, hence `put` passes the language as key.
    this.#database ??= openDatabase(this.name, (database) => database.createObjectStore(CATALOGUES));
    return this.#database;
  }
}

/** For a browser without a database. */
export class LocalStorageCache implements CatalogueCache {
  /** @param prefix stands before the language tag in the keys */
  constructor(private readonly prefix: string) {}

  async get(language: string): Promise<string | undefined> {
    return localStorage.getItem(this.prefix + language) ?? undefined;
  }

  async put(language: string, json: string): Promise<void> {
    localStorage.setItem(this.prefix + language, json);
  }

  async clear(): Promise<void> {
    // The keys are listed before the first removal, and entries under other prefixes stay.
    const kept = Object.keys(localStorage).filter((key) => key.startsWith(this.prefix));
    for (const key of kept) localStorage.removeItem(key);
  }
}
