/*
 * Follows exported files from their name to their receiver: in a browser as downloads through
 * links, on a fake phone through its cache and share sheet. The fake phone holds written files in
 * phone.files and what was handed over in phone.shared, so a test sees both what a receiver gets
 * and what stays behind. Failures are brought about by replacing share or write on the shell.
 */
import { Clock } from '@brinmoor/recordings';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import * as FileUtils from './FileUtils';
import { readSystemFile, readSystemFileUri } from './readSystemFile';
import { removeSharedFiles } from './sharedFiles';

// Dates without an offset are built from local parts, so their text holds in whatever zone the
// tests run. With one, 09:05:03 UTC plus 5.5 hours is 14:35:03, thus 02-35-03-PM, and 02:05:03 UTC
// minus 5 hours falls on the evening before.
test.each([
  { date: new Date(2024, 2, 7, 0, 5, 9), text: '2024-03-07-12-05-09-AM' },
  { date: new Date(2024, 2, 7, 12, 0, 0), text: '2024-03-07-12-00-00-PM' },
  { date: new Date(2024, 11, 31, 23, 59, 59), text: '2024-12-31-11-59-59-PM' },
  { date: new Date('2024-03-07T09:05:03Z'), offset: 5.5, text: '2024-03-07-02-35-03-PM-GMT-plus-5-30' },
  { date: new Date('2024-03-07T02:05:03Z'), offset: -5, text: '2024-03-06-09-05-03-PM-GMT-minus-5-00' },
])('a file of $date is named $text', ({ date, offset, text }) => {
  expect(FileUtils.fileNameDateTime(date, new Clock(offset))).toBe(text);
});

test('a browser downloads what a phone would share, and has no other files', async () => {
  const clicked = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  const file = new File(['log'], 'Gate 1/2.txt', { type: 'text/plain' });
  await FileUtils.exportFiles([file, file]);

  const links = clicked.mock.contexts as HTMLAnchorElement[];
  clicked.mockRestore();
  // The blank becomes an underscore and the slash a hyphen. The second file of the same name gets
  // -2 before its ending.
  expect(links.map(({ download }) => download)).toEqual(['Gate_1-2.txt', 'Gate_1-2-2.txt']);
  const response = await fetch(links[0]?.href ?? '');
  expect([response.headers.get('Content-Type'), await response.text()]).toEqual(['text/plain', 'log']);
  await expect(readSystemFile('file:///application/', 'x')).rejects.toThrow('File save plugin not present.');
  await expect(readSystemFileUri('file:///x')).rejects.toThrow('File plugin not present.');
});

test('whoever is sent a file from an iPhone reads it whole, whatever its name, also after a new start', async () => {
  const phone = startFakePhone({ device: { platform: 'iOS' } });
  await FileUtils.exportFiles([new File(['pixels'], 'Gate 1/2: "Süd".png', { type: 'image/png' })], {
    message: 'Camera: Gate',
  });
  await expect.poll(() => phone.shared).toHaveLength(1);
  const [{ contents: [picture] = [], ...shared } = {}] = phone.shared;
  expect(shared).toEqual({
    subject: 'Gate_1-2-_-Süd-.png',
    files: [`file:///cache/${encodeURIComponent('Gate_1-2-_-Süd-.png')}`],
    message: 'Camera: Gate',
  });
  expect([picture?.type, await picture?.text()]).toEqual(['image/png', 'pixels']);

  // Just shared, the file must survive the clean-up, since its receiver may still be reading it. A
  // day later it goes, and only the newly shared one stays.
  await removeSharedFiles();
  expect(phone.files.size).toBe(1);
  // Date alone is faked, so the file ages while timers go on as usual.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 3_600_000 });
  onTestFinished(() => void vi.useRealTimers());
  await FileUtils.exportFiles([new File(['others'], 'Yard.png')]);
  await removeSharedFiles();
  expect([...phone.files.keys()]).toEqual(['file:///cache/Yard.png']);
});

test('a failed export says what failed, and leaves no file', async () => {
  const phone = startFakePhone({ share: () => Promise.reject(new Error('Cancelled')) });
  const exportLog = () => FileUtils.exportFiles([new File(['log'], 'log.txt')]);
  await expect(exportLog()).rejects.toThrow('Sharing of file failed');
  expect(phone.files.size).toBe(0);

  stopTimers();
  Object.assign(phone.shell.files ?? {}, { write: () => new Promise(() => {}) });
  // The expectation is attached before time moves on. Otherwise the rejection after 10 seconds,
  // the limit for writing, would find no handler.
  const isRefused = expect(exportLog()).rejects.toThrow('Temporary save of export failed.');
  await vi.advanceTimersByTimeAsync(10_000);
  await isRefused;
  // Without any file access, saving fails at once and must end in the same message as the timeout.
  phone.shell.files = undefined;
  await expect(exportLog()).rejects.toThrow('Temporary save of export failed.');
});

test('where there is room for the first picture alone, that one is shared', async () => {
  const phone = startFakePhone();
  const { files } = phone.shell;
  // Taken and bound before write is replaced below, so that writeFirst reaches the real one and
  // not itself.
  const write = files?.write.bind(files);
  // Both files are called Gate.png, but exportFiles renames the second before writing, so only the
  // first gets through. The second failure is passed over because one address is already there.
  const writeFirst = (...file: Parameters<NonNullable<typeof write>>) =>
    file[1] === 'Gate.png' ? write?.(...file) : Promise.reject(new Error('The disk is full.'));
  Object.assign(files ?? {}, { write: writeFirst });
  await FileUtils.exportFiles([new File(['seen'], 'Gate.png'), new File(['larger'], 'Gate.png')]);
  await expect.poll(() => phone.shared.map((shared) => shared.files)).toEqual([['file:///cache/Gate.png']]);
});

test('a temporary file without a name gets one of its own, and can be read and deleted twice', async () => {
  startFakePhone();
  const [first, second] = [await FileUtils.saveTemporaryFile('1'), await FileUtils.saveTemporaryFile('2')];

  expect(await readSystemFileUri(first)).toBe('1');
  // The directory is cut from the address because readSystemFile takes directory and name apart.
  expect(await readSystemFile('file:///cache/', second.replace('file:///cache/', ''))).toBe('2');
  expect(await FileUtils.deleteTemporaryFile(first)).toBe(true);
  expect(await FileUtils.deleteTemporaryFile(first)).toBe(true);
  await expect(readSystemFileUri(first)).rejects.toThrow();
});
