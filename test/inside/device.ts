/** The phone of a journey, for `Device.ts`: runs in the page before the application, and watches what that has to wait for. */
import { findBrowserCredentials } from '@brinmoor/credentials';
import { FakePhone } from '../../www/scripts/ovra.app.bundle/host/fake/FakePhone';
import { forgetListenerOptions } from '../../www/scripts/ovra.app.bundle/host/fake/forgetListenerOptions';
import { CACHE_KEY, keepCache } from '../../www/scripts/ovra.app.bundle/host/fake/keepCache';
import { setNetwork } from '../../www/scripts/ovra.app.bundle/host/fake/setNetwork';
import { HABITS } from './habits';
import { beginCall, endCall } from './habits/sound';

type Reach = (step: string) => Promise<boolean>;

declare global {
  interface Window {
    /** Set ahead of this script. */
    phoneTraits: { platform: 'Android' | 'iOS'; pushToken: string };
    /** Tells the journey of a step, and gives false when the connection of the step is to be lost. */
    reachStep?: Reach;
  }
}

/** The database of the phone's vault, which outlives a reload. */
const VAULT = 'phone';

const reachStep: Reach = async (name) => (await window.reachStep?.(name)) ?? true;

for (const begin of HABITS[window.phoneTraits.platform]) begin();
forgetListenerOptions();
const phone = new FakePhone();
phone.shell.device = { ...phone.shell.device, platform: window.phoneTraits.platform };
phone.push.token = window.phoneTraits.pushToken;
phone.vault = findBrowserCredentials(VAULT) ?? phone.vault;
phone.onVault = async (wish) => void (await reachStep(`vault ${wish}`));
// The browser has a microphone and speakers of its own.
window.phoneShell = Object.assign(phone.shell, { audioInput: undefined, createFilePlayer: undefined });

if (sessionStorage.isToBeWiped) {
  localStorage.clear();
  sessionStorage.clear();
  phone.push.permission = 'notAsked';
}
keepCache(phone);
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
let open = 0;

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
  open += 1;
  const reply = await realFetch(address, options).finally(() => (open -= 1));
  if (reply.ok) answered.add(origin + pathname);
  return reply;
};

const resultOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

async function readDatabase(name: string): Promise<unknown[]> {
  const database = await resultOf(indexedDB.open(name));
  const stores = [...database.objectStoreNames].map((store) =>
    database.transaction(store).objectStore(store),
  );
  const records = await Promise.all(stores.map((store) => resultOf(store.getAll())));
  database.close();
  return records.flat();
}

const readSecrets = async (): Promise<Record<string, string>> => (await phone.vault).readAll();

const device = {
  phone,
  answered,
  /** On an iPhone, a call takes the sound. */
  beginCall,
  endCall,

  /** Of the secrets in the vault, whether or not a document still refers to them. */
  countSecrets: async () => Object.keys(await readSecrets()).length,

  setOnline: (isOnline: boolean, isTold: boolean) => setNetwork(phone.shell, isOnline, isTold),

  /** By turns of the page's own timers, which drive the application too: on a slow machine both are slow. */
  async runOutOfRequests() {
    for (let before: number | undefined; before !== traffic; ) {
      before = traffic;
      for (let turn = 0; turn < 8; turn++) await new Promise((resolve) => setTimeout(resolve, 10));
    }
  },

  /** A phone that sleeps waits for no answer any more. */
  async sleep() {
    document.dispatchEvent(new Event('pause'));
    do await this.runOutOfRequests();
    while (open > 0);
  },

  /** What was shared first, with its message, and the content of its files as base64. The next call gives what came next. */
  async takeShared() {
    const shared = phone.shared.shift();
    if (!shared) return undefined;
    const bytes = new Uint8Array(await new Blob([...shared.contents]).arrayBuffer());
    const text = Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');
    return { name: shared.subject, message: shared.message ?? '', content: btoa(text) };
  },

  /** All that the application has stored, wherever that is. */
  async readStorages() {
    const secrets = Object.values(await readSecrets());
    const names = (await indexedDB.databases()).flatMap(({ name = VAULT }) => (name === VAULT ? [] : name));
    const databases = await Promise.all(names.map(readDatabase));
    const documents = Object.entries(localStorage).filter(([key, document]) => document !== answers[key]);
    const session = Object.entries(sessionStorage).filter(([key]) => key !== CACHE_KEY);
    const caches = await window.caches.keys();
    return [...secrets, ...documents, ...session, ...caches, ...databases.flat()];
  },

  /** The stored documents of these keys, with each secret in the place of its reference. */
  async readDocuments(keys: readonly string[]) {
    const secrets = await readSecrets();
    const text = `[${keys.map((key) => localStorage.getItem(key) ?? '{}')}]`;
    const whole = text.replace(/{"credential":"([^"]+)"}/g, (_, id) => JSON.stringify(secrets[id] ?? ''));
    return JSON.parse(whole);
  },
};

Object.assign(window, { device });
