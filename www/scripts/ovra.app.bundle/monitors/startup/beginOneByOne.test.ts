/*
 * Brings up 30 recorders with fake timers, so that the pauses between them can be counted to the
 * millisecond.
 */
import { range } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { listRecorders } from '../../../../../test/browser/knownRecorders';
import { beginOneByOne } from './beginOneByOne';

test('recorders leave the page time for its first picture, or until somebody touches it, and none is begun twice', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const begun: string[] = [];
  const ended: string[] = [];
  const ends = listRecorders(30).map((server) =>
    beginOneByOne(server, () => {
      begun.push(server.id);
      return () => ended.push(server.id);
    }),
  );
  await vi.advanceTimersByTimeAsync(1000);
  // Turns 250 ms apart fall at 0, 250, 500, 750 and 1000, which makes five.
  expect(begun).toEqual(['0', '1', '2', '3', '4']);

  window.dispatchEvent(new Event('click'));
  ends[29]?.();
  await vi.advanceTimersByTimeAsync(1500);
  // The 25 still waiting take turns 50 ms apart, and the last was ended before its own.
  expect(begun).toEqual(range(29).map(String));
  for (const end of ends) end();
  expect(ended).toEqual(begun);
});
