import { expect, test, vi } from 'vitest';
import { isDayDisabled, limitText } from './limits';

const at = (day: number, hours = 0, minutes = 0, seconds = 0) =>
  new Date(2025, 11, day, hours, minutes, seconds);
const limits = { minDateTime: at(4, 23, 59, 30), maxDateTime: at(10, 0, 0, 30) };

test.each([
  { day: at(3), isDisabled: true },
  { day: at(4), isDisabled: false },
  { day: at(10), isDisabled: false },
  { day: at(11), isDisabled: true },
])('a day can be chosen when any moment of it can: $day', ({ day, isDisabled }) => {
  expect(isDayDisabled(day, limits)).toBe(isDisabled);
});

test('where no latest is set, it is now', () => {
  vi.useFakeTimers({ now: at(6, 0, 1), toFake: ['Date'] });
  expect([5, 6, 7].map((day) => isDayDisabled(at(day), {}))).toEqual([false, false, true]);
  expect(limitText(at(7), {})).toBeUndefined();
  vi.useRealTimers();
});

test.each([
  { picked: at(4, 23, 58), refusal: 'Earliest: 12/04/2025 11:59 PM' },
  { picked: at(4, 23, 59), refusal: undefined },
  { picked: at(10, 0, 0, 59), refusal: undefined },
  { picked: at(10, 0, 1), refusal: 'Latest: 12/10/2025 12:00 AM' },
])('the limits hold to the minute: $picked', ({ picked, refusal }) => {
  expect(limitText(picked, limits)).toBe(refusal);
});
