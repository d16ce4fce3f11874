import { emptyBrowserCredentials } from '@brinmoor/credentials';
import { openDB } from 'idb';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { credentials } from './credentials';

const keep = (owner: string, secret: string) => credentials.keep(owner, secret) ?? 'not kept';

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
  expect(keep('servers', 'pä ss&1')).toBe(gate);

  await credentials.open();
  expect([gate, depot, service].map((id) => credentials.get(id))).toEqual(['pä ss&1', 'other', 'pä ss&1']);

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

  const database = await openDB('credentials');
  onTestFinished(() => database.close());
  const secret = await database.get('secrets', damaged);
  expect(new TextDecoder().decode(secret.content)).not.toContain('sesame');
  const [key] = await database.getAll('keys');
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();

  await database.put('secrets', { ...secret, content: new ArrayBuffer(16) }, damaged);
  await credentials.open();
  expect([damaged, whole].map((id) => credentials.get(id))).toEqual(['', 'other']);
  expect(credentials.isLocked).toBe(false);
});

test('what is kept after another tab has emptied the vault is there at the next start', async () => {
  await emptyBrowserCredentials();
  const id = keep('servers', 'open sesame');
  await credentials.open();
  expect(credentials.get(id)).toBe('open sesame');
});

test('without web cryptography no secret outlives the page', async () => {
  vi.spyOn(Crypto.prototype, 'subtle', 'get').mockReturnValue(undefined as never);
  onTestFinished(() => void vi.restoreAllMocks());
  await credentials.open();
  expect(credentials.isLocked).toBe(false);
  expect(credentials.keep('servers', 'open sesame')).toBe(undefined);
});

test.each([
  { what: 'fails', readAll: () => Promise.reject(new Error('locked')) },
  { what: 'never answers', readAll: () => new Promise<never>(() => {}) },
])('the application starts although the protected storage $what', async ({ readAll }) => {
  const phone = startFakePhone();
  Object.assign(phone.shell.credentials ?? {}, { readAll });
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());

  const opened = credentials.open();
  await vi.runAllTimersAsync();
  await opened;
  expect(credentials.isLocked).toBe(true);
  expect(credentials.keep('servers', 'open sesame')).toBe(undefined);
});

test('a phone forgets its passwords although the database of its web view fails', async () => {
  const phone = startFakePhone();
  phone.credentials.set('servers.k3x9', 'open sesame');
  vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('There is no storage.');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await expect(credentials.erase()).rejects.toThrow('There is no storage.');
  expect(phone.credentials.size).toBe(0);
});
