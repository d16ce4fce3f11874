/*
 * Checks the arithmetic of shifting and zooming a range against worked times written as text. A
 * row's times are read by at(), go through the function under test and come back as text through
 * textOf(), all with one shared clock. The present is fixed too, because the limit at the end of
 * today would otherwise depend on when the tests run.
 */
import { Clock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { type Range, shiftRange, zoomAround, zoomRange } from './ranges';

/** Its days end while it is still afternoon, or already morning, elsewhere. */
const clock = new Clock(9.5);

function at(text: string): Date {
  const [date = '', time = ''] = text.split(' ');
  const read = clock.read({ date, time });
  // A mistyped row stops here with its own text, not later as a puzzling difference.
  if (!read) throw new Error(`${text} is no time.`);
  return read;
}

const rangeOf = (start: string, end: string): Range => ({ start: at(start), end: at(end) });
const textOf = ({ start, end }: Range): string[] =>
  [start, end].map((time) => {
    const fields = clock.fieldsOf(time);
    return `${fields.date} ${fields.time.slice(0, 8)}`;
  });

/**
 * Late enough for a small move to cross midnight: 22:00 to 23:30 on this day would shift to end at
 * 00:15, so it stays put, while the day before it may cross.
 */
const now = at('2026-03-01 23:40');
const left = (range: Range) => shiftRange(range, 'shiftLeft', clock, now);
const right = (range: Range) => shiftRange(range, 'shiftRight', clock, now);
const zoomIn = (range: Range, moment?: Date) => zoomRange(range, true, clock, moment, now);
const zoomOut = (range: Range) => zoomRange(range, false, clock, undefined, now);

// Halving 10:00 to 10:08 gives 10:02 to 10:06, and the missing minute is split over both ends.
// Tripling 20:00 to 23:10 would end at 02:20 tomorrow, so the end becomes hour 23 with its old
// minutes.
test.each([
  [left, '2026-02-27 10:00', '2026-02-27 12:00', '2026-02-27 09:00:00', '2026-02-27 11:00:00'],
  [right, '2026-02-27 10:00', '2026-02-27 12:00', '2026-02-27 11:00:00', '2026-02-27 13:00:00'],
  [right, '2026-02-28 22:00', '2026-02-28 23:30', '2026-02-28 22:45:00', '2026-03-01 00:15:00'],
  [right, '2026-03-01 22:00', '2026-03-01 23:30', '2026-03-01 22:00:00', '2026-03-01 23:30:00'],
  [zoomIn, '2026-03-01 10:00', '2026-03-01 12:00', '2026-03-01 10:30:00', '2026-03-01 11:30:00'],
  [zoomIn, '2026-03-01 10:00', '2026-03-01 10:08', '2026-03-01 10:01:30', '2026-03-01 10:06:30'],
  [zoomOut, '2026-03-01 10:00', '2026-03-01 11:00', '2026-03-01 09:00:00', '2026-03-01 12:00:00'],
  [zoomOut, '2026-01-31 10:00', '2026-01-31 20:00', '2026-01-31 00:00:00', '2026-02-01 06:00:00'],
  [zoomOut, '2026-03-01 20:00', '2026-03-01 23:10', '2026-03-01 16:50:00', '2026-03-01 23:10:00'],
])('%o makes of %s to %s a range from %s to %s', (change, start, end, newStart, newEnd) => {
  const changed = change(rangeOf(start, end));
  expect(changed && textOf(changed)).toEqual([newStart, newEnd]);
});

// The half is 10:30 to 11:30 and the room a tenth of that, 6 minutes: 10:20 pulls the start to
// 10:14. At 10:00 and 12:00 the old range leaves no room, and 13:00 lies outside it, so nothing
// moves.
test.each([
  ['10:00', '10:00:00', '11:00:00'],
  ['10:20', '10:14:00', '11:14:00'],
  ['11:20', '10:30:00', '11:30:00'],
  ['11:50', '10:56:00', '11:56:00'],
  ['12:00', '11:00:00', '12:00:00'],
  ['13:00', '10:30:00', '11:30:00'],
])(
  'who has gone to %s of the hours from 10 to 12 gets closer from %s to %s, with room to play on',
  (moment, ...expected) => {
    const range = zoomIn(rangeOf('2026-02-27 10:00', '2026-02-27 12:00'), at(`2026-02-27 ${moment}`));
    expect(range && textOf(range)).toEqual(expected.map((time) => `2026-02-27 ${time}`));
  },
);

test('no range gets longer than seven days', () => {
  // Three days would become nine.
  expect(zoomOut(rangeOf('2026-02-20 10:00', '2026-02-23 10:00'))).toBeUndefined();
});

// With 60 s the neighbours are at 10:59 and 11:01; the three minutes missing are added at the end
// alone.
test.each([
  { isIn: true, interval: 600, expected: ['2026-02-27 10:50:00', '2026-02-27 11:10:00'] },
  { isIn: true, interval: 60, expected: ['2026-02-27 10:59:00', '2026-02-27 11:04:00'] },
  { isIn: false, interval: 60, expected: ['2026-02-27 09:00:00', '2026-02-27 13:00:00'] },
])('a thumbnail every $interval s leads to $expected', ({ isIn, interval, expected }) => {
  const range = rangeOf('2026-02-27 10:00', '2026-02-27 12:00');
  expect(textOf(zoomAround(at('2026-02-27 11:00'), range, interval, isIn))).toEqual(expected);
});
