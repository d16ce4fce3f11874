/*
 * Takes an application that has been in use through export and restore, and compares the exports
 * before and after. The same text is restored twice, plain and then encrypted, so the second round
 * starts from the result of the first. Both cases also search the text for what must not leave the
 * phone: its identities in any backup, and secrets in one without passwords.
 */
import { expect, test } from 'vitest';
import type { Demo } from '../../../../../test/browser/demo';
import { startUsedApplication } from '../../../../../test/browser/usedApplication';
import { findSecrets } from '../../../../../test/findSecrets';
import { STORAGE_KEYS } from '../storage/StorageKeys';
import { encryptExportData, generateExportData } from './ExportUtils';
import { restoreBackup } from './restoreBackup';

/**
 * Quotes, a space and a character of two UTF-16 units, none of which may get in the way of the
 * key.
 */
const PASSPHRASE = 'open "sesame" 🚪';

/** What the web service and the push network know this phone by. Another one that took it over would pass for this one. */
async function listIdentities(demo: Demo): Promise<string[]> {
  const [clients, displays] = [await demo.pushClients(), await demo.displays()];
  return [...clients.flatMap(({ id, token }) => [id, token]), ...displays.map(({ guid }) => guid)];
}

test.each([
  { what: 'with passwords', includeCredentials: true },
  { what: 'without passwords', includeCredentials: false },
])('a backup $what gives the same configuration, whatever the names hold', async ({ includeCredentials }) => {
  const { demo } = await startUsedApplication();
  const text = JSON.stringify(await generateExportData(includeCredentials));
  expect(findSecrets(text, await listIdentities(demo))).toEqual([]);
  await restoreBackup(text);
  expect(await generateExportData(includeCredentials)).toEqual(JSON.parse(text));

  await restoreBackup(await encryptExportData(text, PASSPHRASE), { passphrase: PASSPHRASE });
  expect(await generateExportData(includeCredentials)).toEqual(JSON.parse(text));
});

test('no secret stands in a backup without passwords, even if a store forgets to leave it out', async () => {
  const { demo } = await startUsedApplication();
  const forgotten = 'forgotten "5ec3e7"';
  for (const { action, store } of STORAGE_KEYS) {
    // Each store gets its own data back, plus a token where it expects none. If the store passes
    // that on, `toBackupPart` is what has to remove it.
    action.loadStorageData({ ...store.toStorageData(), devices: [{ accessToken: forgotten }] });
  }
  const secrets = [forgotten, ...(await demo.secrets())];
  const whole = JSON.stringify(await generateExportData(true));
  // Proves that the search can find something. Without this, the empty result below would mean
  // little.
  expect(findSecrets(whole, secrets)).not.toEqual([]);

  const open = JSON.stringify(await generateExportData());
  expect(findSecrets(open, secrets)).toEqual([]);
  expect(open).not.toContain('operator');
});
