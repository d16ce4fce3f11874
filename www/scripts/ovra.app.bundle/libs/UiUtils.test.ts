/*
 * Checks filled placeholders and the date, time and zone texts against literal results. Where a
 * Clock is passed, the instant is given in UTC; where none is, the Date is built from local
 * fields. Either way the expected text does not depend on the time zone of the machine.
 */
import { Clock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import * as UiUtils from './UiUtils';

// A value goes in as it is: neither `$&` nor a placeholder inside it is interpreted. A placeholder
// without a value stays, as {1} does when only 'A' is given.
test.each([
  { text: 'About {0}', values: ['Brinmoor Mobile'], filled: 'About Brinmoor Mobile' },
  { text: '{1} von {0}, {1}', values: [5, 2], filled: '2 von 5, 2' },
  { text: '{0} and {1}', values: ['$& {1}', 'B'], filled: '$& {1} and B' },
  { text: '{0} and {1}', values: ['A'], filled: 'A and {1}' },
])('"$text" becomes "$filled"', ({ text, values, filled }) => {
  expect(UiUtils.formatString(text, values)).toBe(filled);
});

// Midnight and noon both read 12, and an offset can change the date: 01:15 UTC at -3.5 hours is
// 09:45 PM of the day before.
test.each([
  { utc: '2024-03-07T00:30:05Z', offset: 0, date: '03/07/2024', time: '12:30:05 AM', picker: '12:30 AM' },
  { utc: '2024-03-07T12:00:00Z', offset: 0, date: '03/07/2024', time: '12:00:00 PM', picker: '12:00 PM' },
  { utc: '2024-12-31T23:30:00Z', offset: 1, date: '01/01/2025', time: '12:30:00 AM', picker: '12:30 AM' },
  { utc: '2024-03-07T06:29:59Z', offset: 5.5, date: '03/07/2024', time: '11:59:59 AM', picker: '11:59 AM' },
  { utc: '2024-03-07T01:15:00Z', offset: -3.5, date: '03/06/2024', time: '09:45:00 PM', picker: '09:45 PM' },
])('$utc reads $date $time on a clock $offset hours east', ({ utc, offset, date, time, picker }) => {
  const [instant, clock] = [new Date(utc), new Clock(offset)];

  expect(UiUtils.dateText(instant, clock)).toBe(date);
  expect(UiUtils.timeText(instant, true, clock)).toBe(time);
  expect(UiUtils.timeText(instant, false, clock)).toBe(picker);
  const [hours, minutes, period] = [
    UiUtils.dateHoursText(instant, clock),
    UiUtils.dateMinutesText(instant, clock),
    UiUtils.datePeriodText(instant, clock),
  ];
  expect(`${hours}:${minutes} ${period}`).toBe(picker);
});

test("without a clock the texts show the device's clock, as it was at that instant", () => {
  // Months count from 0, so 6 is July. With one date in each half of the year, a single offset
  // used for both would show wherever daylight saving time applies.
  const summer = new Date(2024, 6, 1, 9, 5, 3);
  const winter = new Date(2024, 0, 1, 21, 5, 3);

  expect(UiUtils.dateTimeText(summer)).toBe('07/01/2024 09:05:03 AM');
  expect(UiUtils.dateTimeText(winter, false)).toBe('01/01/2024 09:05 PM');
});

// For -0.5 the hour is 0, so the sign has to survive apart from the number.
test.each([
  { gmtOffset: 0, zone: '(GMT:+0:00)' },
  { gmtOffset: 1, zone: '(GMT:+1:00)' },
  { gmtOffset: 5.5, zone: '(GMT:+5:30)' },
  { gmtOffset: -0.5, zone: '(GMT:-0:30)' },
  { gmtOffset: -11, zone: '(GMT:-11:00)' },
])('an offset of $gmtOffset hours reads $zone', ({ gmtOffset, zone }) => {
  expect(UiUtils.timeTextWithGMT(new Date(2024, 6, 1, 9, 5, 3), gmtOffset)).toBe(`09:05:03 AM ${zone}`);
});
