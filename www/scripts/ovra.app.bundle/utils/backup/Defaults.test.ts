/*
 * Runs `applyDefaults` on a fake phone that has a defaults file beside the application, and checks
 * the site, the pending offer and the record of the text that was last acted on. That record links
 * the cases: a known text is skipped, even after a restart or another import, and counts as new
 * once the file was gone or all data was reset.
 */
import { expect, test } from 'vitest';
import { backupOf, readSite, startInstallation, wholeSite } from '../../../../../test/browser/installation';
import ApplicationActions from '../../actions/ApplicationActions';
import ApplicationStore from '../../stores/ApplicationStore';
import { applyDefaults, LOCAL_DEFAULTS_FILENAME } from './Defaults';
import { importBackup } from './importBackup';

const ADDRESS = `file:///application/${LOCAL_DEFAULTS_FILENAME}`;
const content = JSON.stringify({ ...backupOf('Yard'), clientVersion: '99.0.0.0' });
const FORCED = JSON.stringify({ content, upgrade: true, force: true });

async function startWithDefaults(file: string, site?: string) {
  const installation = await startInstallation(site);
  installation.phone.files.set(ADDRESS, new Blob([file]));
  return installation;
}

// Without a site it is the first run, and `content` alone is enough. With one, both flags must be
// truthy, and `upgrade` alone makes an offer. The second case fails because `String` turns the
// object into "[object Object]", which is no JSON.
test.each([
  { before: undefined, file: { content }, after: 'Yard' },
  { before: undefined, file: { content: backupOf('Yard') }, after: undefined },
  { before: 'Gate', file: { content, upgrade: 1, force: 'yes' }, after: 'Yard' },
  { before: 'Gate', file: { content, upgrade: true }, after: 'Gate', offer: content },
  { before: 'Gate', file: { content, force: true }, after: 'Gate' },
  { before: 'Gate', file: { content: '{}', upgrade: true, force: true }, after: 'Gate' },
  { before: 'Gate', file: null, after: 'Gate' },
])(
  'case %#: $before becomes $after, and the file is not acted on again',
  async ({ before, file, after, offer = '' }) => {
    const text = JSON.stringify(file);
    const { restart } = await startWithDefaults(text, before);
    await applyDefaults();
    expect([readSite()[0], ApplicationStore.getDefaultsRestoreFile()]).toEqual([after, offer]);
    // An offer left open would be back after the restart, and the last expectation would fail.
    ApplicationActions.removeDefaultsRestoreFile();

    await restart();
    expect([readSite()[0], ApplicationStore.getProcessedDefaultsFile()]).toEqual([after, text]);
    await applyDefaults();
    expect(ApplicationStore.getDefaultsRestoreFile()).toBe('');
  },
);

test('defaults that nobody has answered are offered again at the next start', async () => {
  const { restart } = await startWithDefaults(JSON.stringify({ content, upgrade: true }), 'Gate');
  await applyDefaults();
  await restart();
  await applyDefaults();
  expect(ApplicationStore.getDefaultsRestoreFile()).toBe(content);
});

test('a file that was unreadable once is still the same, and one that was gone is new', async () => {
  const { phone } = await startWithDefaults(FORCED);
  await applyDefaults();
  await importBackup(backupOf('Gate'));
  const startWith = async (file?: Blob) => {
    if (file) phone.files.set(ADDRESS, file);
    else phone.files.delete(ADDRESS);
    await applyDefaults();
  };

  // This failure is no `MissingFileError`, so the file counts as unknown and the record stays as
  // it was.
  await startWith(Object.assign(new Blob(), { text: () => Promise.reject(new Error('busy')) }));
  await startWith(new Blob([FORCED]));
  expect(readSite()).toEqual(wholeSite('Gate'));

  // A missing file is recorded as an empty text. The same content then differs from the record and
  // is forced in.
  await startWith(undefined);
  await startWith(new Blob([FORCED]));
  expect(readSite()).toEqual(wholeSite('Yard'));
});

test('after a reset of all data the defaults apply again, and a backup that was opened still waits', async () => {
  await startWithDefaults(JSON.stringify({ content }), 'Gate');
  await applyDefaults();
  // The file has neither flag, so it can replace the site only if the reset makes this a first run
  // again and clears the record.
  ApplicationActions.resetAllData();
  ApplicationActions.setRestoreFile('opened');
  await applyDefaults();
  expect([readSite(), ApplicationStore.getRestoreFile()]).toEqual([wholeSite('Yard'), 'opened']);
});
