import { expect, onTestFinished, test, vi } from 'vitest';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { askSearch } from './playback';

test('the time of a search never goes back to that of an older answer which comes late', () => {
  stopTimers();
  const answers: ((time: Date | -1) => void)[] = [];
  const getTime = (_search: unknown, answer: (time: Date | -1) => void) => void answers.push(answer);
  Object.assign(window, { kzweb: { getTime, checkSearch: () => {} }, search: 7 });
  onTestFinished(() => {
    for (const name of ['kzweb', 'search']) Reflect.deleteProperty(window, name);
  });
  const shown: number[] = [];
  for (let seconds = 0; seconds < 2; seconds++) {
    askSearch(7, (time) => void shown.push(time.getTime()));
    vi.advanceTimersByTime(1000);
  }
  const [older, newer] = answers;
  newer?.(new Date(2000));
  older?.(new Date(1000));
  expect(shown).toEqual([2000]);
});
