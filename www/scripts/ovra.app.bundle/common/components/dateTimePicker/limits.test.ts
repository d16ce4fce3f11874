/*
 * Checks the two uses of the limits: which days the calendar closes, and which picked moments are
 * refused with a text.
 */
import { deviceClock, Moment } from '@brinmoor/recordings';
import { expect, test, vi } from 'vitest';
import { isDayDisabled, limitText } from './limits';

const at = (day: number, hours = 0, minutes = 0, seconds = 0) =>
  new Date(2025, 11, day, hours, minutes, seconds);
/**
 * Leaves only the last 30 seconds of December 4 and little more than the first 30 of December 10,
 * yet both days must stay open.
 */
const limits = { minDateTime: at(4, 23, 59, 30), maxDateTime: at(10, 0, 0, 30) };

test.each([
  { day: '2025-12-03', isDisabled: true },
  { day: '2025-12-04', isDisabled: false },
  { day: '2025-12-10', isDisabled: false },
  { day: '2025-12-11', isDisabled: true },
])('a day can be chosen when any moment of it can: $day', ({ day, isDisabled }) => {
  expect(isDayDisabled(day, limits, deviceClock)).toBe(isDisabled);
});

test('where no latest is set, it is now', () => {
  vi.useFakeTimers({ now: at(6, 0, 1), toFake: ['Date'] });
  expect([5, 6, 7].map((day) => isDayDisabled(`2025-12-0${day}`, {}, deviceClock))).toEqual([
    false,
    false,
    true,
  ]);
  // Without a latest moment only the calendar's days are closed; a moment in the future gets no
  // refusal.
  expect(limitText(new Moment(at(7)), {})).toBeUndefined();
  vi.useRealTimers();
});

// 23:59:00 lies before the earliest moment, 23:59:30, but within the same minute, so it passes. So
// does 0:00:59 at the other end.
test.each([
  { picked: at(4, 23, 58), refusal: 'Earliest: 12/04/2025 11:59 PM' },
  { picked: at(4, 23, 59), refusal: undefined },
  { picked: at(10, 0, 0, 59), refusal: undefined },
  { picked: at(10, 0, 1), refusal: 'Latest: 12/10/2025 12:00 AM' },
])('the limits hold to the minute: $picked', ({ picked, refusal }) => {
  expect(limitText(new Moment(picked), limits)).toBe(refusal);
});
