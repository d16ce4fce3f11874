/*
 * Pins down the format of encrypted backups and what a backup may contain. The encryption cases go
 * from JSON text to a string with one character for each byte, first the vector and then the
 * AES-CBC blocks, and back again. Two of them fix the random vector so that the result can be
 * compared byte by byte. The last case fills the stores with log-ins and exports them with and
 * without credentials.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { stateContainer } from '../../stores/container';
import { importStorageData } from '../storage/importStorageData';
import {
  decryptExportData,
  encryptExportData,
  generateExportData,
  isExportDataUnencrypted,
} from './ExportUtils';

const BACKUP = '{"settings":{},"clientVersion":"24.09.2.0"}';

/** As the file of an encrypted backup holds it. */
const FILE =
  '000102030405060708090a0b0c0d0e0f42c39c45c3a8c2a7c2a0c2b8c293c3873bc29748c2a7c2a2c2a86b' +
  'c397232fc290c3bec281c28c140ec29e6dc29b735771c39bc295330d75c2a4005ac3a8c383c2aac2b253c2aa34c3bd63';

test('an encrypted backup has the bytes that other versions of the application read', async () => {
  // The mock has to fill the array and also return it, because `encryptExportData` goes on with
  // the returned one. The vector becomes 00 to 0f; a random one would give another result on each
  // run.
  vi.spyOn(crypto, 'getRandomValues').mockImplementation((array) => {
    if (array instanceof Uint8Array) array.set(array.map((_, index) => index));
    return array;
  });
  onTestFinished(() => void vi.restoreAllMocks());
  const text = await encryptExportData(BACKUP, 'open sesame');
  // In UTF-8 a character from U+0080 to U+00FF takes two bytes: 0xe9 is written as c3 a9. The 43
  // characters of `BACKUP` are padded to 48 and follow the 16 of the vector, so the text has 64
  // characters, but the file more bytes.
  const bytes = new TextEncoder().encode(text);
  expect(Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')).toBe(FILE);
  expect(await decryptExportData(text, 'open sesame')).toBe(BACKUP);
});

test('a character up to U+00FF is one byte, and a higher one is spelled out', async () => {
  vi.spyOn(crypto, 'getRandomValues').mockReturnValue(Uint8Array.from({ length: 16 }, (_, index) => index));
  onTestFinished(() => void vi.restoreAllMocks());
  const text = await encryptExportData('{"name":"Tür Ł"}', 'open');
  expect(
    Array.from(text.slice(16), (byte) => byte.charCodeAt(0).toString(16).padStart(2, '0')).join(''),
  ).toBe('a421d8d7d7a42c242fccb8d38f730b29be4589e95ee195540e00a27f19847c07');
  expect(await decryptExportData(text, 'open')).toBe('{"name":"Tür \\u0141"}');
});

test.each(['Café', 'Ворота 1', '正門', 'Gate 🚪'])('the name %s survives encryption', async (name) => {
  const text = await encryptExportData(JSON.stringify({ [name]: name }), name);
  expect(isExportDataUnencrypted(text)).toBe(false);
  expect(JSON.parse(await decryptExportData(text, name))).toEqual({ [name]: name });
});

test('two backups with the same passphrase differ, and another passphrase opens neither', async () => {
  // The key is the same both times. Only the vector, drawn anew for each call, makes the results
  // differ.
  const backups = [await encryptExportData(BACKUP, '🚪'), await encryptExportData(BACKUP, '🚪')];
  expect(backups[0]).not.toBe(backups[1]);
  for (const backup of backups) {
    // Once in 256 times, what a wrong key makes of the end looks like a sound one.
    const opened = await decryptExportData(backup, 'open').catch(() => 'refused');
    expect(opened).not.toBe(BACKUP);
    // Each half of the character counts with its low byte: 0x3d and 0xaa.
    expect(await decryptExportData(backup, '\u003d\u00aa')).toBe(BACKUP);
  }
});

// The first three are shorter than the 16 bytes of the vector. The last has 17, which leaves one
// byte to decrypt, and AES-CBC needs whole blocks of 16. False from `isExportDataUnencrypted`
// means no more than that the text is not JSON.
test.each(['', 'too short', '<html>', '0123456789abcdef0'])('%j is no encrypted backup', async (text) => {
  expect(isExportDataUnencrypted(text)).toBe(false);
  await expect(decryptExportData(text, 'open sesame')).rejects.toThrow();
});

test('a page without web cryptography says why it cannot encrypt', async () => {
  // `subtle` is a getter on the prototype, so it is replaced there. Browsers leave it out on pages
  // without a secure context.
  vi.spyOn(Crypto.prototype, 'subtle', 'get').mockReturnValue(undefined as never);
  onTestFinished(() => void vi.restoreAllMocks());
  await expect(encryptExportData(BACKUP, 'open sesame')).rejects.toThrow('https');
});

/** A log-in in every place that has one. */
const WITH_LOGINS = {
  servers: {
    servers: [
      {
        serverKey: 'k3/1/',
        enabled: true,
        loginType: 3,
        credentials: { username: 'guard', password: 'secret' },
      },
    ],
  },
  services: { services: [{ slug: 'k3' }] },
  cameras: {
    archiveCameras: [
      { id: '001_5', name: 'only with the secret', key: 'k3/12/|5', targetId: 1, serverKey: 'k3/12/' },
    ],
  },
  archive: {
    targets: [{ id: 1, serverKey: 'k3/12/', config: { search: { username: 'guard', password: 'secret' } } }],
  },
  securityIntegrations: {
    credentials: [
      {
        serverKey: 'k3/12/',
        device: 5,
        sensors: [7],
        credentials: { username: 'guard', token: 'secret', expiration: '2999-01-01T00:00:00.000Z' },
      },
    ],
  },
  container: {
    service: {
      services: [
        {
          slug: 'k3',
          url: 'http://gate.example',
          auth: { enabled: true, username: 'guard', password: 'secret' },
          serverDefaults: { useCredentials: true, username: 'guard', password: 'secret' },
        },
      ],
    },
  },
};

test('a backup holds log-ins only when it is asked to', async () => {
  startFakePhone();
  stateContainer.dispatch(importStorageData(WITH_LOGINS));
  expect(await generateExportData(true)).toMatchObject(WITH_LOGINS);

  const backup = await generateExportData();
  // The archive camera has "secret" in its name, so that name has to be gone as well, not just the
  // passwords.
  expect(JSON.stringify(backup)).not.toMatch(/guard|secret/);
  // A backup that dropped whole sections would pass the check above, but not this one.
  expect(backup).toMatchObject({
    servers: { servers: [{ serverKey: 'k3/1/', enabled: true }] },
    services: { services: [{ slug: 'k3' }] },
    container: { service: { services: [{ slug: 'k3', url: 'http://gate.example' }] } },
  });
});
