/** The phone of a journey, for `Device.ts`: runs in the page before the application, and watches what that has to wait for. */
import { FakePhone } from '../../www/scripts/ovra.app.bundle/host/fake/FakePhone';
import { setNetwork } from '../../www/scripts/ovra.app.bundle/host/fake/setNetwork';

type Reach = (step: string) => Promise<boolean>;

declare global {
  interface Window {
    /** By what the push network knows the phone. It is set ahead of this script. */
    pushToken: string;
    /** Tells the journey of a step, and gives false when the connection of the step is to be lost. */
    reachStep?: Reach;
  }
}

const phone = new FakePhone();
phone.push.token = window.pushToken;
// The browser has a vault that outlives a reload, and a microphone and speakers of its own.
const bridges = { credentials: undefined, audioInput: undefined, createFilePlayer: undefined };
window.phoneShell = Object.assign(phone.shell, bridges);

if (sessionStorage.isToBeWiped) {
  localStorage.clear();
  sessionStorage.clear();
}
// The two questions of a first run are answered already.
const answers: Readonly<Record<string, string>> = {
  application: JSON.stringify({ newAppDialogDismissed: true }),
  container: JSON.stringify({ app: { isStatsDialogConfirmed: true } }),
};
if (window.name !== 'untouched') {
  for (const [key, answer] of Object.entries(answers)) localStorage[key] ??= answer;
}

const answered = new Set<string>();
let traffic = 0;

const reachStep: Reach = async (name) => (await window.reachStep?.(name)) ?? true;

// Not by Playwright's routes: they switch off the browser's caches, and every start would take twice as long.
const realFetch = window.fetch;
window.fetch = async (address, options) => {
  const { origin, hostname, pathname, searchParams } = new URL(String(address), location.href);
  if (origin === location.origin) return realFetch(address, options);
  if (hostname !== '127.0.0.1') throw new TypeError('There is no internet here.');
  const name = [options?.method ?? 'GET', pathname, searchParams.get('action')].filter(Boolean).join(' ');
  traffic += 1;
  const isAlive = await reachStep(name);
  traffic += 1;
  if (!isAlive) throw new TypeError('The connection is lost.');
  const reply = await realFetch(address, options);
  if (reply.ok) answered.add(origin + pathname);
  return reply;
};

// Beside its requests, the application waits for these: they come before each write to the vault, and after each read.
const decrypt = crypto.subtle.decrypt.bind(crypto.subtle);
for (const name of ['encrypt', 'decrypt'] as const) {
  const work = crypto.subtle[name].bind(crypto.subtle);
  crypto.subtle[name] = (...given) => reachStep(name).then(() => work(...given));
}

const resultOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

async function readDatabase({ name = '' }: IDBDatabaseInfo): Promise<unknown[]> {
  const database = await resultOf(indexedDB.open(name));
  const stores = [...database.objectStoreNames].map((store) =>
    database.transaction(store).objectStore(store),
  );
  const records = await Promise.all(stores.map((store) => resultOf(store.getAll())));
  database.close();
  return records.flat();
}

async function readSecret(id: string): Promise<string> {
  const database = await resultOf(indexedDB.open('credentials'));
  const read = (store: string, key: string) =>
    resultOf(database.transaction(store).objectStore(store).get(key));
  const [key, secret] = await Promise.all([read('keys', 'credentials'), read('secrets', id)]);
  database.close();
  if (!secret) return '';
  return new TextDecoder().decode(await decrypt({ name: 'AES-GCM', iv: secret.vector }, key, secret.content));
}

const device = {
  phone,
  answered,

  /** Of the secrets in the vault, whether or not a document still refers to them. */
  async countSecrets() {
    const database = await resultOf(indexedDB.open('credentials'));
    const count = await resultOf(database.transaction('secrets').objectStore('secrets').count());
    database.close();
    return count;
  },

  setOnline: (isOnline: boolean) => setNetwork(phone.shell, isOnline),

  /** By turns of the page's own timers, which drive the application too: on a slow machine both are slow. */
  async runOutOfRequests() {
    for (let before: number | undefined; before !== traffic; ) {
      before = traffic;
      for (let turn = 0; turn < 8; turn++) await new Promise((resolve) => setTimeout(resolve, 10));
    }
  },

  /** The file that was shared first, with its content as base64. The next call gives the next one. */
  async takeShared() {
    const {
      subject,
      contents: [content = new Blob()],
    } = phone.shared.shift() ?? { contents: [] };
    if (subject === undefined) return undefined;
    const bytes = new Uint8Array(await content.arrayBuffer());
    return { name: subject, content: btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')) };
  },

  /** All that the application has stored, wherever that is. */
  async readStorages() {
    const databases = await Promise.all((await indexedDB.databases()).map(readDatabase));
    const documents = Object.entries(localStorage).filter(([key, document]) => document !== answers[key]);
    return [...documents, ...Object.entries(sessionStorage), ...(await caches.keys()), ...databases.flat()];
  },

  /** The stored documents of these keys, with each secret in the place of its reference. */
  async readDocuments(keys: readonly string[]) {
    let text = `[${keys.map((key) => localStorage.getItem(key) ?? '{}')}]`;
    for (const [reference, id = ''] of text.matchAll(/{"credential":"([^"]+)"}/g)) {
      const secret = await readSecret(id);
      text = text.replace(reference, () => JSON.stringify(secret));
    }
    return JSON.parse(text);
  },
};

Object.assign(window, { device });
