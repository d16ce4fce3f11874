/*
 * Checks that secrets are kept, found again and removed, with the browser's database and with a
 * fake phone's storage. The vault is one shared object, so opening it again stands for a restart:
 * that waits for pending writes and then replaces what is in memory by what the storage holds.
 */
import { openDB } from 'idb';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { credentials } from './credentials';

beforeEach(async () => {
  // removeAll removes only the ids in memory, so what an earlier test has stored must be read
  // first.
  await credentials.open();
  credentials.removeAll();
});

test.each([
  { home: 'in a browser', enter: () => {} },
  { home: 'on a phone', enter: () => void startFakePhone() },
])('$home a secret outlives a restart, until its owner needs it no more', async ({ enter }) => {
  enter();
  // The storage is chosen on opening, so the vault has to be opened again once the phone is there.
  await credentials.open();
  const gate = credentials.keep('servers', 'pä ss&1');
  const depot = credentials.keep('servers', 'other');
  const service = credentials.keep('container', 'pä ss&1');
  // The same secret of the same owner keeps its id, whereas another owner gets one of its own for
  // it.
  expect(credentials.keep('servers', 'pä ss&1')).toBe(gate);

  await credentials.open();
  expect([gate, depot, service].map((id) => credentials.get(id))).toEqual(['pä ss&1', 'other', 'pä ss&1']);

  // Only ids that begin with this owner's name are considered, so the container's secret stays
  // although it isn't listed as needed.
  credentials.removeOthers('servers', new Set([depot]));
  await credentials.open();
  expect([gate, depot, service].map((id) => credentials.get(id))).toEqual([undefined, 'other', 'pä ss&1']);

  credentials.removeAll();
  await credentials.open();
  expect([depot, service].map((id) => credentials.get(id))).toEqual([undefined, undefined]);
});

test('the browser keeps no secret in plain, and gives the key to nobody', async () => {
  credentials.keep('servers', 'open sesame');
  await credentials.open();

  const database = await openDB('credentials');
  onTestFinished(() => database.close());
  const [secret] = await database.getAll('secrets');
  expect(new TextDecoder().decode(secret.content)).not.toContain('sesame');
  const [key] = await database.getAll('keys');
  // The key can be used from the database but not exported, so its raw bytes can't be read out.
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
});

test('without web cryptography a secret is forgotten with the page', async () => {
  vi.spyOn(Crypto.prototype, 'subtle', 'get').mockReturnValue(undefined as never);
  onTestFinished(() => void vi.restoreAllMocks());
  await credentials.open();
  const id = credentials.keep('servers', 'open sesame');
  expect(credentials.get(id)).toBe('open sesame');

  await credentials.open();
  expect(credentials.get(id)).toBe(undefined);
});

test.each([
  { what: 'fails', readAll: () => Promise.reject(new Error('locked')) },
  { what: 'never answers', readAll: () => new Promise<never>(() => {}) },
])('the application starts although the protected storage $what', async ({ readAll }) => {
  const phone = startFakePhone();
  Object.assign(phone.shell.credentials ?? {}, { readAll });
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());

  // Not awaited yet: a storage that never answers is given up only when the 4000 ms of the opening
  // timeout have passed, and the fake timers must run for that.
  const opened = credentials.open();
  await vi.runAllTimersAsync();
  await opened;
  expect(credentials.get(credentials.keep('servers', 'open sesame'))).toBe('open sesame');
});
