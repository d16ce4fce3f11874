import { answerTo, change, openDatabase } from '@brinmoor/logger/database';
import type { CredentialStorage } from './Vault';

const DATABASE = 'credentials';
const SECRETS = 'secrets';
const KEYS = 'keys';
const KEY = 'credentials';

type EncryptedSecret = { vector: Uint8Array<ArrayBuffer>; content: ArrayBuffer };

/**
 * A browser's place for passwords and tokens: its database, encrypted with a key that no script can read out.
 * There is none on a page without web cryptography, which is one served over plain http by another host, nor where the browser
 * has no database or lets the page store nothing.
 *
 * @param name of the database: applications of one origin each have their own
 */
export function findBrowserCredentials(name = DATABASE): CredentialStorage | undefined {
  if (!crypto.subtle || !mayStore()) return undefined;
  const write = (work: (secrets: IDBObjectStore) => IDBRequest): Promise<void> =>
    withDatabase(name, (database) => change(database, SECRETS, (secrets) => answerTo(work(secrets))));
  return {
    async readAll() {
      const key = await getKey(name);
      const [ids, secrets] = await withDatabase(name, (database) => {
        const store = database.transaction(SECRETS).objectStore(SECRETS);
        return Promise.all([answerTo(store.getAllKeys()), answerTo<EncryptedSecret[]>(store.getAll())]);
      });
      // A damaged one will never be read again. It must not take the others along.
      const texts = await Promise.all(secrets.map((secret) => decrypt(key, secret).catch(() => '')));
      return Object.fromEntries(ids.map((id, index) => [id, texts[index]]));
    },
    async put(id, text) {
      const secret = await encrypt(await getKey(name), text);
      await write((secrets) => secrets.put(secret, id));
    },
    remove: (id) => write((secrets) => secrets.delete(id)),
  };
}

/** Where storing is forbidden, there may be a database all the same, which never opens. Only the other storage tells that at once. */
function mayStore(): boolean {
  try {
    return Boolean(globalThis.indexedDB && globalThis.localStorage);
  } catch {
    return false;
  }
}

/** Removes every secret, and the key as well. */
export const emptyBrowserCredentials = (name = DATABASE): Promise<void> =>
  withDatabase(name, async (database) => {
    for (const store of [SECRETS, KEYS]) await change(database, store, (all) => answerTo(all.clear()));
  });

/** Opens the database for one piece of work: a connection that is kept may be cut while a phone sleeps. */
async function withDatabase<Result>(
  name: string,
  work: (database: IDBDatabase) => Promise<Result>,
): Promise<Result> {
  const database = await openDatabase(name, (created) => {
    for (const store of [SECRETS, KEYS]) created.createObjectStore(store);
  });
  try {
    return await work(database);
  } finally {
    database.close();
  }
}

/** Read each time: another tab may have emptied the database since, the key included. */
async function getKey(name: string): Promise<CryptoKey> {
  const find = (keys: IDBObjectStore) => answerTo<CryptoKey | undefined>(keys.get(KEY));
  const known = await withDatabase(name, (database) => find(database.transaction(KEYS).objectStore(KEYS)));
  if (known) return known;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  return withDatabase(name, (database) =>
    change(database, KEYS, async (keys) => {
      const other = await find(keys); // in one transaction, since another tab may be making its first visit too
      if (!other) await answerTo(keys.put(made, KEY));
      return other ?? made;
    }),
  );
}

async function encrypt(key: CryptoKey, text: string): Promise<EncryptedSecret> {
  const vector = crypto.getRandomValues(new Uint8Array(12));
  const bytes = new TextEncoder().encode(text);
  return { vector, content: await crypto.subtle.encrypt({ name: 'AES-GCM', iv: vector }, key, bytes) };
}

async function decrypt(key: CryptoKey, { vector, content }: EncryptedSecret): Promise<string> {
  const bytes = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: vector }, key, content);
  return new TextDecoder().decode(bytes);
}
