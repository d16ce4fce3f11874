import { type IDBPDatabase, openDB } from 'idb';

const DATABASE = 'credentials';
const SECRETS = 'secrets';
const KEYS = 'keys';
const KEY = 'credentials';

/** A place that keeps secrets from one run to the next. */
export type CredentialStorage = {
  /** Fails only for a while. What can never be read again, since the key is lost, is left out. */
  readAll(): Promise<Record<string, string>>;
  put(id: string, secret: string): Promise<void>;
  remove(id: string): Promise<void>;
};

type EncryptedSecret = { vector: Uint8Array<ArrayBuffer>; content: ArrayBuffer };

/**
 * A browser's place for passwords and tokens: its database, encrypted with a key that no script can read out.
 * There is none on a page without web cryptography, which is one served over plain http by another host.
 *
 * @param name of the database: applications of one origin each have their own
 */
export async function openBrowserCredentials(name = DATABASE): Promise<CredentialStorage | undefined> {
  if (!crypto.subtle) return undefined;
  const use = <Result>(work: (database: IDBPDatabase) => Promise<Result>) => withDatabase(name, work);
  // Read each time: another tab may have emptied the database since, the key included.
  const getKey = async () =>
    (await use<CryptoKey | undefined>((database) => database.get(KEYS, KEY))) ?? (await makeKey(name));
  await getKey();
  return {
    async readAll() {
      const key = await getKey();
      return use(async (database) => {
        const [ids, secrets] = await Promise.all([database.getAllKeys(SECRETS), database.getAll(SECRETS)]);
        // A damaged one will never be read again. It must not take the others along.
        const texts = await Promise.all(secrets.map((secret) => decrypt(key, secret).catch(() => '')));
        return Object.fromEntries(ids.map((id, index) => [String(id), texts[index] ?? '']));
      });
    },
    async put(id, text) {
      const secret = await encrypt(await getKey(), text);
      await use((database) => database.put(SECRETS, secret, id));
    },
    remove: (id) => use((database) => database.delete(SECRETS, id)),
  };
}

/** Removes every secret, and the key as well. */
export const emptyBrowserCredentials = (name = DATABASE): Promise<void> =>
  withDatabase(name, async (database) => {
    const transaction = database.transaction([SECRETS, KEYS], 'readwrite');
    await Promise.all([SECRETS, KEYS].map((name) => transaction.objectStore(name).clear()));
    await transaction.done;
  });

/** Opens the database for one piece of work: a connection that is kept may be cut while a phone sleeps. */
async function withDatabase<Result>(
  name: string,
  work: (database: IDBPDatabase) => Promise<Result>,
): Promise<Result> {
  const database = await openDB(name, 1, {
    upgrade(created) {
      created.createObjectStore(SECRETS);
      created.createObjectStore(KEYS);
    },
  });
  try {
    return await work(database);
  } finally {
    database.close();
  }
}

/** The key of all visits after this first one. */
async function makeKey(name: string): Promise<CryptoKey> {
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  return withDatabase(name, async (database) => {
    // In one transaction, since another tab may be making its first visit too.
    const { store } = database.transaction(KEYS, 'readwrite');
    const known: CryptoKey | undefined = await store.get(KEY);
    if (!known) await store.put(made, KEY);
    return known ?? made;
  });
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
