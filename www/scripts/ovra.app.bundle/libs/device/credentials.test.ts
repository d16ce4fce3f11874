/*
 * Checks how the one credentials object keeps secrets in a browser's database or in a phone's
 * protected storage, and what it does when either fails. Calling open again plays a restart: it
 * looks anew at where the application runs and reads back what was stored. Starting a fake phone
 * between two calls therefore moves the vault to another home. Tests look behind the object, into
 * the database or phone.credentials, to see what was really written.
 */
import { emptyBrowserCredentials, findBrowserCredentials } from '@brinmoor/credentials';
import { answerTo, change, openDatabase } from '@brinmoor/logger/database';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { stopClock } from '../../../../../test/browser/stopClock';
import type { FakePhone } from '../../host/fake/FakePhone';
import { credentials } from './credentials';

/**
 * Where nothing can be kept, keep gives undefined. The replacement text makes the id a plain
 * string, and matches no stored secret.
 */
const keep = (owner: string, secret: string) => credentials.keep(owner, secret) ?? 'not kept';

/**
 * Throws at once instead of returning a failed request, as a browser does that denies a page its
 * storage.
 */
const refuse = () => {
  throw new DOMException('Access is denied.', 'SecurityError');
};

// The credentials object and the browser's database outlast a test, so each one begins with an
// opened and emptied vault.
beforeEach(async () => {
  await credentials.open();
  credentials.removeAll();
});

test.each([
  { home: 'in a browser', enter: () => {} },
  { home: 'on a phone', enter: () => void startFakePhone() },
])('$home a secret outlives a restart, until its owner needs it no more', async ({ enter }) => {
  enter();
  await credentials.open();
  const gate = keep('servers', 'pä ss&1');
  const depot = keep('servers', 'other');
  const service = keep('container', 'pä ss&1');
  // The same secret of the same owner gets the same id again. Under another owner it gets its own,
  // so clearing out 'servers' below leaves the one of 'container' alone.
  expect(keep('servers', 'pä ss&1')).toBe(gate);

  await credentials.open();
  expect([gate, depot, service].map((id) => credentials.get(id))).toEqual(['pä ss&1', 'other', 'pä ss&1']);

  // The set names what stays: gate is dropped, depot is kept, and other owners are not touched.
  credentials.removeOthers('servers', new Set([depot]));
  await credentials.open();
  expect([gate, depot, service].map((id) => credentials.get(id))).toEqual([undefined, 'other', 'pä ss&1']);

  credentials.removeAll();
  await credentials.open();
  expect([depot, service].map((id) => credentials.get(id))).toEqual([undefined, undefined]);
});

test('the browser keeps no secret in plain, gives the key to nobody, and reads on past a damaged secret', async () => {
  const [damaged, whole] = [keep('servers', 'open sesame'), keep('servers', 'other')];
  await credentials.open();

  const database = await openDatabase('credentials', () => {});
  onTestFinished(() => database.close());
  const secret = await change(database, 'secrets', (store) => answerTo(store.get(damaged)));
  expect(new TextDecoder().decode(secret.content)).not.toContain('sesame');
  const [key] = await change(database, 'keys', (store) => answerTo(store.getAll()));
  // The key can be fetched from the database but not exported, so its bytes stay out of reach of
  // scripts.
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();

  // Sixteen bytes that were never encrypted with the key replace the content, so decrypting fails
  // for this one record.
  await change(database, 'secrets', (store) =>
    answerTo(store.put({ ...secret, content: new ArrayBuffer(16) }, damaged)),
  );
  await credentials.open();
  // The damaged secret reads as empty text rather than undefined: its id is still known, only the
  // content is lost.
  expect([damaged, whole].map((id) => credentials.get(id))).toEqual(['', 'other']);
  expect(credentials.state).toBe('open');
});

test('what is kept after another tab has emptied the vault is there at the next start', async () => {
  // Empties the database behind the back of the vault that beforeEach has opened. What keep stores
  // afterwards must still be readable at the next open.
  await emptyBrowserCredentials();
  const id = keep('servers', 'open sesame');
  await credentials.open();
  expect(credentials.get(id)).toBe('open sesame');
});

test.each([
  {
    place: 'without web cryptography',
    enter: () => vi.spyOn(Crypto.prototype, 'subtle', 'get').mockReturnValue(undefined as never),
  },
  { place: 'without a database', enter: () => vi.stubGlobal('indexedDB', undefined) },
  {
    place: 'where the browser lets the page store nothing',
    enter: () => {
      vi.spyOn(indexedDB, 'open').mockImplementation(refuse);
      vi.spyOn(window, 'localStorage', 'get').mockImplementation(refuse);
    },
  },
])('$place no secret outlives the page, and nobody waits for one', async ({ enter }) => {
  onTestFinished(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  });
  enter();
  // The vault was already open from beforeEach, so this second call must notice that its storage
  // is gone and fall back to 'none'.
  await credentials.open();
  expect(credentials.state).toBe('none');
  expect(credentials.keep('servers', 'open sesame')).toBe(undefined);
});

/**
 * Replaces only readAll on the running phone's storage; its other methods go on working.
 */
const answer = (phone: FakePhone, readAll: () => Promise<Record<string, string>>) =>
  Object.assign(phone.shell.credentials ?? {}, { readAll });

test.each([
  { what: 'fails', readAll: () => Promise.reject(new Error('locked')) },
  { what: 'never answers', readAll: () => new Promise<never>(() => {}) },
])('a start goes on although the protected storage $what, which opens by itself', async ({ readAll }) => {
  const phone = startFakePhone();
  phone.credentials.set('servers.k3x9', 'open sesame');
  // Saved before answer replaces it, so that the storage can recover later in the test.
  const readWorking = phone.shell.credentials?.readAll ?? readAll;
  answer(phone, readAll);
  stopClock();
  const opened = credentials.open();
  // The start waits at most these two seconds for the storage, then goes on in the state
  // 'waiting'.
  await vi.advanceTimersByTimeAsync(2000);
  await opened;
  expect(credentials.state).toBe('waiting');
  const typed = keep('servers', 'typed meanwhile');
  // While the stored secrets are unread, an empty set must delete nothing. The last expectation
  // shows that both the old secret and the one typed meanwhile are still there.
  credentials.removeOthers('servers', new Set());
  expect(credentials.isSaved(typed)).toBe(false);

  answer(phone, readWorking);
  // Nobody calls open again: within ten seconds the vault tries once more by itself, and then also
  // writes what was typed meanwhile.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(credentials.state).toBe('open');
  expect(credentials.get('servers.k3x9')).toBe('open sesame');
  expect([...phone.credentials.values()]).toEqual(['open sesame', 'typed meanwhile']);
});

test('a write that hangs keeps no later one back, and what it brings late is removed again', async () => {
  const phone = startFakePhone();
  await credentials.open();
  stopClock();
  let goOn = () => {};
  phone.onVault = () => new Promise((resolve) => (goOn = resolve));
  const slow = keep('servers', 'slow');
  // Lets the slow write reach onVault and hang there before onVault is replaced. Swapped too
  // early, the hook would hold nothing back.
  await vi.advanceTimersByTimeAsync(0);
  phone.onVault = () => {};
  const quick = keep('servers', 'quick');
  credentials.remove(slow);
  await vi.advanceTimersByTimeAsync(5000);
  expect([...phone.credentials.keys()]).toEqual([quick]);
  expect(credentials.isSaved(quick)).toBe(true);

  // The slow write now ends although its secret was removed long ago, so its late entry has to be
  // deleted again.
  goOn();
  await vi.advanceTimersByTimeAsync(0);
  await credentials.settled();
  expect([...phone.credentials.keys()]).toEqual([quick]);
});

test('a shell that gets a vault of its own takes over what is needed, and a vault that refuses it loses nothing', async () => {
  // Both are kept before the phone starts, so they lie in the browser's storage, from where the
  // phone's vault has to fetch them.
  const [needed, other] = [keep('servers', 'open sesame'), keep('servers', 'unneeded')];
  const phone = startFakePhone();
  phone.onVault = async (wish) => {
    if (wish === 'put') throw new Error('full');
  };
  const openAndRead = async () => {
    // The callback lists the ids still in use. Only these are taken over, so the other one reads
    // as undefined.
    await credentials.open(() => [needed]);
    return [needed, other].map((id) => credentials.get(id));
  };
  // The phone refuses the write, yet the secret can still be read. The next open, with a working
  // vault, can therefore move it.
  expect(await openAndRead()).toEqual(['open sesame', undefined]);
  expect(phone.credentials.size).toBe(0);

  phone.onVault = () => {};
  expect(await openAndRead()).toEqual(['open sesame', undefined]);
  // Polled because the move may still be going on after open has ended. The browser's copies are
  // gone once it is done.
  await expect.poll(() => Object.fromEntries(phone.credentials)).toEqual({ [needed]: 'open sesame' });
  await expect.poll(() => findBrowserCredentials()?.readAll()).toEqual({});
});

test('a phone forgets its passwords although the database of its web view fails', async () => {
  const phone = startFakePhone();
  phone.credentials.set('servers.k3x9', 'open sesame');
  vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('There is no storage.');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  // The error of the database reaches the caller, but must not keep the phone's storage from being
  // emptied. The vault has not been opened anew since the phone started, and erase reaches it all
  // the same.
  await expect(credentials.erase()).rejects.toThrow('There is no storage.');
  expect(phone.credentials.size).toBe(0);
});
