/*
 * Checks how one file goes to the share sheet of a fake phone: which name it gets, and when the
 * app counts the sharing as over. Both tests go through `share`, which hands over the same text
 * under a given title. The second one holds the answers of the sheets back in a list and moves a
 * stopped clock on by hand, so its steps depend on their order.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { stopClock } from '../../../../test/browser/stopClock';
import ApplicationStore from '../stores/ApplicationStore';
import { handOverFile } from './handOverFile';

const share = (title: string) =>
  handOverFile({ content: 'a line', title, time: new Date(), extension: 'txt', mimeType: 'text/plain' });

test('a frame of a camera with a very long name is shared with its time', async () => {
  onTestFinished(forgetRun);
  const phone = startFakePhone();
  await share('Зал ожидания '.repeat(12));

  await expect.poll(() => phone.shared).toHaveLength(1);
  // Only the title is cut, here in the middle of a word. The year, five groups of two digits from
  // month to second, and AM or PM stay whole.
  expect(phone.shared[0]?.subject).toMatch(/^(Зал_ожидания_)+Зал_ож-\d{4}(-\d\d){5}-[AP]M\.txt$/);
});

const press = () => document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));

test('a share sheet that never answers counts as closed with the next press on the page, and may say what it wants then', async () => {
  stopClock();
  onTestFinished(forgetRun);
  const phone = startFakePhone();
  const sheets: ((reason: Error) => void)[] = [];
  phone.onShare = () => new Promise((_, reject) => sheets.push(reject));

  const first = share('first');
  await vi.waitFor(() => expect(sheets).toHaveLength(1));
  press(); // the second half of a double tap, while the sheet is about to come
  // The press above came too early to count, so after three seconds the sheet still holds the
  // sharing state and a further file is refused.
  await vi.advanceTimersByTimeAsync(3000);
  expect(ApplicationStore.isSharing()).toBe(true);
  await expect(share('too early')).rejects.toThrow('Another file is still being shared.');
  press();
  await first;
  expect(ApplicationStore.isSharing()).toBe(false);

  void share('second');
  await vi.waitFor(() => expect(sheets).toHaveLength(2));
  // The late answer belongs to the first sheet, and must not end the sharing of the second file.
  sheets[0]?.(new Error('Cancelled'));
  await vi.advanceTimersByTimeAsync(0);
  expect(ApplicationStore.isSharing()).toBe(true);
  expect(phone.files.size).toBe(2);
});
