import { Mutex } from 'es-toolkit';
import { StrictMode } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { backupOf, readSite, startInstallation, wholeSite } from '../../../../test/browser/installation';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import { OemContent } from '../libs/OemContent';
import SettingsStore from '../stores/SettingsStore';
import { encryptExportData, generateExportData } from '../utils/backup/ExportUtils';
import { importBackup } from '../utils/backup/importBackup';
import { RestoreDialog } from './RestoreDialog';

const dialog = page.getByRole('dialog');
const error = page.getByRole('alert');
const restore = page.getByRole('button', { name: 'Restore' });
const passphrase = page.getByLabelText('Passphrase');

const INVALID = 'Restore file is invalid.';
const yardWith = (members: object) => JSON.stringify({ ...backupOf('Yard'), ...members });

async function open(file: string, address = '') {
  const installation = await startInstallation('Gate');
  render(
    <StrictMode>
      <RestoreDialog />
    </StrictMode>,
  );
  ApplicationActions.reopenRestoreFile(file, address);
  return installation;
}

test('an encrypted backup of this client is restored by its passphrase and Enter, for good', async () => {
  const { restart } = await open('');
  await importBackup(backupOf('Двор'));
  const file = await encryptExportData(JSON.stringify(await generateExportData(true)), 'open');
  await importBackup(backupOf('Gate'));
  ApplicationActions.setRestoreFile(file);
  await expect.element(restore).toBeDisabled();

  await userEvent.type(passphrase, 'shut{Enter}');
  await expect.element(error).toHaveTextContent(/Unable to decrypt|invalid/); // one wrong key in 256 decrypts to noise
  await userEvent.fill(passphrase, 'open');
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog).not.toBeInTheDocument();
  await restart();
  expect(readSite()).toEqual(wholeSite('Двор'));

  ApplicationActions.setRestoreFile('{}');
  await expect.element(error).toBeEmptyDOMElement();
});

test('a file that is no JSON asks for a passphrase in vain, and the next file asks anew', async () => {
  await open('<html>');
  await userEvent.type(passphrase, 'open');
  await restore.click();
  await expect.element(error).toHaveTextContent('Unable to decrypt file: invalid passphrase or settings.');
  ApplicationActions.setRestoreFile('{"broken');
  await expect.element(passphrase).toHaveValue('');
  await expect.element(restore).toBeDisabled();
  await expect.element(error).toBeEmptyDOMElement();
});

test.each([
  { what: 'a number', file: '5', text: INVALID },
  { what: 'an empty object', file: '{}', text: INVALID },
  {
    what: 'the settings of another program',
    file: '{"settings":{"theme":"dark"},"container":{}}',
    text: INVALID,
  },
  { what: 'a section of the wrong shape', file: yardWith({ servers: [] }), text: INVALID },
  {
    what: 'web services without addresses',
    file: yardWith({ container: { service: { services: [{}] } } }),
    text: INVALID,
  },
  { what: 'a prototype', file: yardWith({ settings: JSON.parse('{"__proto__":{"a":1}}') }), text: INVALID },
  { what: 'a version that is no text', file: yardWith({ clientVersion: 24 }), text: INVALID },
  {
    what: 'a version of three parts',
    file: yardWith({ clientVersion: '24.9.0' }),
    text: 'Corrupt backup file.',
  },
  {
    what: 'a newer version',
    file: yardWith({ clientVersion: `${OemContent.version}1` }),
    text: 'Client version is lower than backup version.',
  },
  {
    what: 'ten megabytes',
    file: yardWith({ settings: { note: 'x'.repeat(10_000_000) } }),
    text: 'too large',
  },
])('a file with $what changes nothing, and the dialog says why', async ({ file, text }) => {
  await open(file);
  const before = { ...localStorage };
  await restore.click();
  await expect.element(error).toHaveTextContent(text);
  expect([readSite(), { ...localStorage }]).toEqual([wholeSite('Gate'), before]);
});

test('an import that fails half-way leaves the dialog with its error', async () => {
  await open(yardWith({ settings: { video: { quality: 5 } } }), 'file:///yard.vura');
  onTestFinished(
    SettingsStore.listen(() => {
      if (SettingsStore.getImageQuality() === 5) throw new Error('unreadable');
    }),
  );
  await restore.click();
  await expect.element(error).toHaveTextContent(INVALID);
  await expect.element(dialog).toHaveTextContent('yard.vura');
  expect(readSite()).toEqual(wholeSite('Gate'));
});

test.each([
  { what: 'cancelled', interrupt: () => page.getByRole('button', { name: 'Cancel' }).click() },
  { what: 'replaced', interrupt: async () => ApplicationActions.setRestoreFile('{}') },
])('a restore that is $what while it runs changes nothing', async ({ interrupt }) => {
  const { phone } = await open(yardWith({}));
  const vault = new Mutex();
  await vault.acquire();
  Object.assign(phone.shell.credentials ?? {}, { put: () => vault.acquire().then(() => vault.release()) });
  await restore.click();
  await expect.element(restore).toBeDisabled();
  await interrupt();
  vault.release();
  await expect(importBackup(null)).rejects.toThrow(); // waits for the one before
  expect(readSite()).toEqual(wholeSite('Gate'));
});

test.each([
  { path: 'https://ann:secret@gate.example/b.vura?v=2', question: 'from https://gate.example/b.vura?v=2?' },
  { path: 'file:///downloads/%3Cb%3EMy%20site.vura', question: 'from <b>My site.vura?' },
  { path: 'content://downloads/7', question: 'restore the provided settings?' },
])('a backup from $path is asked for as "$question"', async ({ path, question }) => {
  await open('{}', path);
  await expect.element(dialog).toHaveTextContent(question);
});
