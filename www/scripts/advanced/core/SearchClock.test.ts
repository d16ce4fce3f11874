/*
 * Checks that `SearchClock` converts between instants, shifted times and form fields without loss
 * when it follows the recorder, and that it compares days by their full date. The expected shift
 * is computed from the browser's own offset, so the tests don't depend on the zone of the machine.
 */
import { expect, test } from 'vitest';
import { userTimeZoneOffset } from './dates';
import { SearchClock } from './SearchClock';

const HOUR = 3_600_000;

// Both rows cross a month's end: 20:15 UTC plus 5.5 hours is 01:45 on 1 April, and 02:00:30 minus
// 3.5 hours is 22:30:30 on 30 June.
test.each([
  { offset: 5.5, instant: '2026-03-31T20:15:00.000Z', fields: { date: '2026-04-01', time: '01:45:00.000' } },
  { offset: -3.5, instant: '2026-07-01T02:00:30.000Z', fields: { date: '2026-06-30', time: '22:30:30.000' } },
])(
  "the recorder's clock, $offset hours from UTC, is read and written whatever the browser's is",
  ({ offset, instant, fields }) => {
    const clock = new SearchClock(true, offset);
    const time = clock.timeOf(new Date(instant));

    expect(time.getTime() - Date.parse(instant)).toBe((offset - userTimeZoneOffset()) * HOUR);
    expect(clock.fieldsOf(time)).toEqual(fields);
    expect(clock.read(fields)).toEqual(time);
    expect(clock.instantOf(time)).toEqual(new Date(instant));
    expect(clock.read({ date: '', time: '01:00' })).toBeUndefined();
  },
);

test('the last day of a month lies before the first one of the next', () => {
  const clock = new SearchClock(true, 2);
  const [last, first] = ['2026-02-28', '2026-03-01'].map((date) => clock.read({ date, time: '12:00' }));
  if (!last || !first) throw new Error('A time could not be read.');

  expect([clock.isOnLaterDay(first, last), clock.isOnLaterDay(last, first)]).toEqual([true, false]);
  expect([clock.isOnLaterDay(last, last), clock.isOnLaterDay(new Date(Date.now() + 48 * HOUR))]).toEqual([
    false,
    true,
  ]);
});
