// Runs in the page before the application, for `Device.ts`. The shell has no vault, so the browser's database is used.
const phone = { device: { platform: 'Android' }, connection: { type: 'wifi' } };
window.phoneShell = phone;

if (sessionStorage.isToBeWiped) {
  localStorage.clear();
  sessionStorage.clear();
}
// The two questions of a first run are answered already.
const answers = {
  application: JSON.stringify({ newAppDialogDismissed: true }),
  container: JSON.stringify({ app: { isStatsDialogConfirmed: true } }),
};
if (window.name !== 'untouched') {
  for (const key in answers) localStorage[key] ??= answers[key];
}

const answered = new Set();
let traffic = 0;

/** Gives false when the connection of the step is to be lost. */
const reachStep = async (name) => (await window.reachStep?.(name)) ?? true;

// Not by Playwright's routes: they switch off the browser's caches, and every start would take twice as long.
const realFetch = window.fetch;
window.fetch = async (address, options) => {
  const { origin, hostname, pathname, searchParams } = new URL(address, location.href);
  if (origin === location.origin) return realFetch(address, options);
  if (hostname !== '127.0.0.1') throw new TypeError('There is no internet here.');
  const name = [options?.method ?? 'GET', pathname, searchParams.get('action')].filter(Boolean).join(' ');
  traffic += 1;
  const isAlive = await reachStep(name);
  traffic += 1;
  if (!isAlive || phone.connection.type === 'none') throw new TypeError('The connection is lost.');
  const reply = await realFetch(address, options);
  if (reply.ok) answered.add(origin + pathname);
  return reply;
};

// Beside its requests, the application waits for these: they come before each write to the vault, and after each read.
const decrypt = crypto.subtle.decrypt.bind(crypto.subtle);
for (const name of ['encrypt', 'decrypt']) {
  const work = crypto.subtle[name].bind(crypto.subtle);
  crypto.subtle[name] = (...given) => reachStep(name).then(() => work(...given));
}

const resultOf = (request) =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

async function readDatabase({ name }) {
  const database = await resultOf(indexedDB.open(name));
  const stores = [...database.objectStoreNames].map((store) =>
    database.transaction(store).objectStore(store),
  );
  const records = await Promise.all(stores.map((store) => resultOf(store.getAll())));
  database.close();
  return records.flat();
}

async function readSecret(id) {
  const database = await resultOf(indexedDB.open('credentials'));
  const read = (store, key) => resultOf(database.transaction(store).objectStore(store).get(key));
  const [key, secret] = await Promise.all([read('keys', 'credentials'), read('secrets', id)]);
  database.close();
  if (!secret) return '';
  return new TextDecoder().decode(await decrypt({ name: 'AES-GCM', iv: secret.vector }, key, secret.content));
}

window.device = {
  answered,

  /** Of the secrets in the vault, whether or not a document still refers to them. */
  async countSecrets() {
    const database = await resultOf(indexedDB.open('credentials'));
    const count = await resultOf(database.transaction('secrets').objectStore('secrets').count());
    database.close();
    return count;
  },

  setOnline(isOnline) {
    phone.connection.type = isOnline ? 'wifi' : 'none';
    Object.defineProperty(navigator, 'onLine', { value: isOnline, configurable: true });
    window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
  },

  /** By turns of the page's own timers, which drive the application too: on a slow machine both are slow. */
  async runOutOfRequests() {
    for (let before; before !== traffic; ) {
      before = traffic;
      for (let turn = 0; turn < 8; turn++) await new Promise((resolve) => setTimeout(resolve, 10));
    }
  },

  /** All that the application has stored, wherever that is. */
  async readStorages() {
    const databases = await Promise.all((await indexedDB.databases()).map(readDatabase));
    const documents = Object.entries(localStorage).filter(([key, document]) => document !== answers[key]);
    return [...documents, ...Object.entries(sessionStorage), ...(await caches.keys()), ...databases.flat()];
  },

  /** The stored documents of these keys, with each secret in the place of its reference. */
  async readDocuments(keys) {
    let text = `[${keys.map((key) => localStorage.getItem(key) ?? '{}')}]`;
    for (const [reference, id] of text.matchAll(/{"credential":"([^"]+)"}/g)) {
      const secret = await readSecret(id);
      text = text.replace(reference, () => JSON.stringify(secret));
    }
    return JSON.parse(text);
  },
};
