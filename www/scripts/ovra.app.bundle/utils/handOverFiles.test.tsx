/*
 * Checks how several files go to the user at once, through the share sheet of a fake phone or that
 * of a browser. The tests call `share`, which gives the files of one call the same title and the
 * same second, so their names would collide if nothing told them apart. What arrives is read from
 * the fake phone or from the sheet's own callback, and the sharing state shows when another call
 * may begin.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { playHabit } from '../../../../test/browser/playHabit';
import { render } from '../../../../test/browser/render';
import { stopClock } from '../../../../test/browser/stopClock';
import { openFromHomeScreen } from '../../../../test/inside/habits/homeScreen';
import { MessageDialog } from '../common/components/MessageDialog';
import ApplicationStore from '../stores/ApplicationStore';
import { handOverFiles } from './handOverFiles';

/**
 * Months count from 0, so this is the 8th of March, and 14:07:09 becomes `02-07-09-PM` in the
 * names.
 */
const time = new Date(2026, 2, 8, 14, 7, 9);
const toFile = (title: string, content = 'a line') => ({
  content,
  title,
  time,
  extension: 'txt',
  mimeType: 'text/plain',
});
/**
 * The first file contains "a line"; each further argument adds a file with that content.
 * `share('Gate', 'larger')` hands over two.
 */
const share = (title: string, ...contents: string[]) =>
  handOverFiles([toFile(title), ...contents.map((content) => toFile(title, content))]);

test('a frame of a camera with a very long name is shared with its time', async () => {
  onTestFinished(forgetRun);
  const phone = startFakePhone();
  await share('Зал ожидания '.repeat(12));

  await expect.poll(() => phone.shared).toHaveLength(1);
  expect(phone.shared[0]?.subject).toMatch(/^(Зал_ожидания_)+Зал_-\d{4}(-\d\d){5}-[AP]M\.txt$/);
});

test('files of the same second are told apart, so that late receivers get what was shared with them', async () => {
  onTestFinished(forgetRun);
  const phone = startFakePhone();
  await share('Gate', 'larger');
  // A share that is refused hands nothing over, and leaves no gap in the numbers: the next one
  // goes on with `-3`.
  phone.onShare = () => Promise.reject(new Error('Cancelled'));
  await expect(share('Gate')).rejects.toThrow('Sharing of file failed');
  phone.onShare = () => undefined;
  await share('Gate', 'another');

  const names = ['', '-2', '-3', '-4'].map(
    (number) => `file:///cache/Gate-2026-03-08-02-07-09-PM${number}.txt`,
  );
  await expect
    .poll(() => phone.shared.map(({ files }) => files))
    .toEqual([names.slice(0, 2), names.slice(2)]);
  // Read only after the last share, so a later file that had taken the name of an earlier one
  // would show up here.
  const contents = phone.shared.flatMap((shared) => shared.contents.map((content) => content.text()));
  expect(await Promise.all(contents)).toEqual(['a line', 'larger', 'a line', 'another']);
});

/**
 * The events bubble, so that listeners further up than the body hear them too.
 */
const press = () => {
  for (const type of ['pointerdown', 'pointerup'])
    document.body.dispatchEvent(new PointerEvent(type, { bubbles: true }));
};

test('a share sheet that never answers counts as closed with the next press on the page, and may say what it wants then', async () => {
  stopClock();
  onTestFinished(forgetRun);
  const phone = startFakePhone();
  const sheets: ((reason: Error) => void)[] = [];
  phone.onShare = () => new Promise((_, reject) => sheets.push(reject));

  const first = share('first');
  await vi.waitFor(() => expect(sheets).toHaveLength(1));
  press(); // the second half of a double tap, while the sheet is about to come
  await vi.advanceTimersByTimeAsync(3000);
  expect(ApplicationStore.isSharing()).toBe(true);
  await expect(share('too early')).rejects.toThrow('Another file is still being shared.');
  press();
  await first;
  expect(ApplicationStore.isSharing()).toBe(false);

  void share('second');
  await vi.waitFor(() => expect(sheets).toHaveLength(2));
  // The first sheet answers while the second is open. Its refusal must neither end the sharing
  // state nor take a file away, so both files are still there below.
  sheets[0]?.(new Error('Cancelled'));
  await vi.advanceTimersByTimeAsync(0);
  expect(ApplicationStore.isSharing()).toBe(true);
  expect(phone.files.size).toBe(2);
});

test('from the Home Screen of an iPhone, files are shared by another tap where the last one is too long ago', async () => {
  const shared: string[][] = [];
  playHabit(
    openFromHomeScreen(async (files) => {
      // The texts are noted before the sheet throws. An `AbortError` is how a browser tells that
      // the user closed the sheet, and `share` below still ends without an error.
      shared.push(await Promise.all(files.map((file) => file.text())));
      throw new DOMException('The user has closed the sheet.', 'AbortError');
    }),
  );
  render(<MessageDialog />);
  // Not awaited yet: it can't end before the question in the dialog is answered, and the click on
  // "Yes" is the fresh tap that the browser wants.
  const sharing = share('Gate', 'larger');
  await page.getByRole('button', { name: 'Yes' }).click();
  await sharing;
  expect(shared).toEqual([['a line', 'larger']]);
  expect(ApplicationStore.isSharing()).toBe(false);
});
