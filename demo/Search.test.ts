/*
 * Steps a paused search through two recorded stretches and checks the time after each step.
 */
import { expect, test } from 'vitest';
import { Search } from './Search';

test('a search steps over what was not recorded, and rests at its first and its last frame', () => {
  const recorded = [
    { start: 1000, end: 2000 },
    { start: 5000, end: 6000 },
  ];
  const search = new Search({ start: 0, end: 9000 }, { frameRate: 10, recorded });
  // At 10 frames a second the stretches hold frames 10 to 19 and 50 to 59, so 99 steps end at 59.
  const times = [0, 1, 9, 1, -1, -1, 99, -99].map((frames) => {
    search.step(frames);
    return search.time;
  });
  expect(times).toEqual([0, 1000, 1900, 5000, 1900, 1800, 5900, 1000]);
});
