/*
 * Checks how many marks the ruler gets for a span, how they read on a given clock, and which
 * labels remain when space is short.
 */
import { Clock, deviceClock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { listRulerMarks, thinOut } from './rulerMarks';

/** @param start on the browser's clock */
const marksFrom = (start: string, seconds: number) => {
  const from = new Date(start);
  return listRulerMarks({ start: from, end: new Date(from.getTime() + seconds * 1000) }, deviceClock);
};

// One second decides the distance: 600 s still has a mark each minute, 600 / 60 + 1 = 11, while
// 601 s has one every five, floor(601 / 300) + 1 = 3. The last label is empty only if its mark
// falls exactly on the end, and never beyond a day.
test.each([
  { seconds: 600, start: '2026-03-02T00:15', count: 11, first: '12:15', second: '12:16', last: '' },
  { seconds: 601, start: '2026-03-02T09:05', count: 3, first: '9:05', second: '9:10', last: '9:15' },
  { seconds: 86_400, start: '2026-03-02T13:00', count: 25, first: '1:00', second: '2:00', last: '' },
  {
    seconds: 604_800,
    start: '2026-03-03T00:00',
    count: 15,
    first: '12AM Tues 3',
    second: '12PM Tues 3',
    last: '12AM Tues 10',
  },
])('a span of $seconds s has $count marks', ({ seconds, start, count, first, second, last }) => {
  const labels = marksFrom(start, seconds).map(({ label }) => label);
  expect([labels.length, labels[0], labels[1], labels.at(-1)]).toEqual([count, first, second, last]);
});

test('in the time of a recorder, the marks read as its clock does', () => {
  const recorder = new Clock(5.5);
  // 5.5 hours ahead of UTC, so 20:00Z reads 1:30.
  const start = new Date('2026-03-01T20:00:00Z');
  const marks = listRulerMarks({ start, end: new Date(start.getTime() + 3_600_000) }, recorder);
  expect(marks.map(({ label }) => label)).toEqual(['1:30', '1:40', '1:50', '2:00', '2:10', '2:20', '']);
});

test('labels that would lie over each other are left out, and their marks stay', () => {
  // Fifteen marks on 600 pixels are about 43 apart, but "12AM Tues 3" needs 11 * 6 + 8 = 74, so
  // every second label goes. The last would end at 680, beyond 600 + 36.
  const marks = thinOut(marksFrom('2026-03-03T00:00', 604_800), 600, 36);
  const labelled = marks.flatMap(({ label }, index) => (label ? index : []));
  expect([marks.length, labelled]).toEqual([15, [0, 2, 4, 6, 8, 10, 12]]);
});
