/*
 * Checks how clocks turn instants into digits and back, and what a `Moment` keeps when it goes
 * from one clock to another: its instant if known, its digits if picked.
 */
import { expect, test } from 'vitest';
import { Clock, deviceClock } from './Clock';
import { Moment } from './Moment';

const instant = new Date('2026-03-31T20:15:00Z');

// 20:15 UTC plus 5.5 hours is 01:45 on the next day, so the date has to change too.
test.each([
  { offset: 5.5, fields: { date: '2026-04-01', time: '01:45:00.000' }, zone: 'GMT+5:30' },
  { offset: -3.5, fields: { date: '2026-03-31', time: '16:45:00.000' }, zone: 'GMT-3:30' },
])(
  "a recorder's clock, $offset hours from UTC, is read whatever the device's is",
  ({ offset, fields, zone }) => {
    const clock = new Clock(offset);
    expect(clock.fieldsOf(instant)).toEqual(fields);
    expect(clock.read(fields)).toEqual(instant);
    expect(clock.zoneText(instant)).toBe(zone);
    expect(clock.read({ date: '', time: '01:00' })).toBeUndefined();
  },
);

test('whoever goes on to another clock keeps a moment that is known, and the digits that were picked', () => {
  const [here, there] = [new Clock(5.5), new Clock(-3)];
  const known = new Moment(instant, here);
  expect(known.on(there)).toEqual(new Moment(instant, there));
  expect(known.on(there).on(deviceClock).instant).toEqual(instant);

  const picked = Moment.pick({ date: '2026-03-31', time: '14:00' }, here);
  expect(picked?.on(there).fields).toEqual({ date: '2026-03-31', time: '14:00:00.000' });
  // 14:00 at three hours behind UTC is 17:00 UTC; on the first clock the same digits meant 08:30.
  expect(picked?.on(there).instant).toEqual(new Date('2026-03-31T17:00:00Z'));
  expect(picked?.on(there).on(here)).toEqual(picked);
});
