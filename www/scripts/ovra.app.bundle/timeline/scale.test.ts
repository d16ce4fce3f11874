/*
 * Checks where the lines of the time scale fall and which of them carry a label. Lines have to sit
 * on round times of the clock that is shown, be it a recorder's fixed offset or the device's zone
 * with its changes of the clocks. The table compares labels with UTC times; the tests after it
 * look at the lines themselves, for shared labels and for the fine lines in between.
 */
import { Clock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { setTimeZone } from '../../../../test/browser/setTimeZone';
import { getScale } from './scale';

const [MINUTE, HOUR] = [60_000, 3_600_000];

/** The labels, with the UTC time of each line. */
function read(start: string, hours: number, interval: number, gmtOffset?: number): string[] {
  const from = Date.parse(`${start}Z`);
  // Lines without a label are dropped. The UTC time in front tells apart two lines whose labels
  // are the same, as in an hour that comes twice.
  return getScale(from, from + hours * HOUR, interval, new Clock(gmtOffset)).flatMap(({ time, label }) =>
    label ? `${new Date(time).toISOString().slice(11, 16)} ${label}` : [],
  );
}

type Case = {
  name: string;
  start: string;
  hours: number;
  interval: number;
  gmtOffset?: number;
  /** Of the device. */
  zone?: string;
  labels: string[];
};

// Midnight at -3.5 is 03:30 UTC, so lines counted in UTC would miss it. In New York's autumn,
// 05:00 and 06:00 UTC both read 1 am and each gets its line; in spring, 2 am has none. A line
// right at the start or the end of the span belongs to the scale.
test.each<Case>([
  {
    name: 'a recorder west of Greenwich with half an hour',
    start: '2026-03-08T02:00',
    hours: 12,
    interval: 6 * HOUR,
    gmtOffset: -3.5,
    labels: ['03:30 12:00 am', '09:30 06:00 am'],
  },
  {
    name: 'a recorder with 45 minutes',
    start: '2026-03-08T02:00',
    hours: 1,
    interval: 30 * MINUTE,
    gmtOffset: 5.75,
    labels: ['02:15 08:00 am', '02:45 08:30 am'],
  },
  {
    name: 'a recorder at Greenwich',
    start: '2026-03-08T10:50',
    hours: 1,
    interval: 30 * MINUTE,
    gmtOffset: 0,
    labels: ['11:00 11:00 am', '11:30 11:30 am'],
  },
  {
    name: 'a device with 45 minutes',
    start: '2026-07-01T02:00',
    hours: 3,
    interval: 2 * HOUR,
    zone: 'Asia/Kathmandu',
    labels: ['02:15 08:00 am', '04:15 10:00 am'],
  },
  {
    name: 'New York, where the clocks skip from two to three',
    start: '2026-03-08T05:00',
    hours: 4,
    interval: HOUR,
    zone: 'America/New_York',
    labels: ['05:00 12:00 am', '06:00 01:00 am', '07:00 03:00 am', '08:00 04:00 am', '09:00 05:00 am'],
  },
  {
    name: 'New York, where the clocks repeat the hour from one to two',
    start: '2026-11-01T04:00',
    hours: 4,
    interval: HOUR,
    zone: 'America/New_York',
    labels: ['04:00 12:00 am', '05:00 01:00 am', '06:00 01:00 am', '07:00 02:00 am', '08:00 03:00 am'],
  },
  {
    name: 'Lord Howe Island, whose clocks repeat half an hour',
    start: '2026-04-04T14:00',
    hours: 2,
    interval: 30 * MINUTE,
    zone: 'Australia/Lord_Howe',
    labels: ['14:00 01:00 am', '14:30 01:30 am', '15:00 01:30 am', '15:30 02:00 am', '16:00 02:30 am'],
  },
])(
  'the scale has a line for each multiple on the clock of $name',
  async ({ start, hours, interval, gmtOffset, zone, labels }) => {
    if (zone) await setTimeZone(zone);
    expect(read(start, hours, interval, gmtOffset)).toEqual(labels);
  },
);

test('main lines that share a label leave it to the same one wherever the strip begins', () => {
  // Returns the main lines themselves, unlike the outer function of the same name, so that times
  // can be compared as well.
  const read = (start: number) =>
    getScale(start * HOUR, 12 * HOUR, 2 * HOUR, new Clock(0), 2).filter(({ isMain }) => isMain);
  expect(read(1).map(({ label }) => label)).toEqual([
    undefined,
    '04:00 am',
    undefined,
    '08:00 am',
    undefined,
    '12:00 pm',
  ]);
  // Beginning at 3 instead of 1 only loses the line at 2:00. Were labels counted from the strip's
  // start, they would jump from line to line during a drag.
  expect(read(3)).toEqual(read(1).slice(1));
});

test('four fine lines part the hours of a main interval', () => {
  const lines = getScale(0, 6 * HOUR, 4 * HOUR, new Clock(0));
  // Four hours are 240 minutes, in five steps of 48. The next line would be at 384, past the end
  // at 360.
  expect(lines.map(({ time }) => time / MINUTE)).toEqual([0, 48, 96, 144, 192, 240, 288, 336]);
  expect(lines.filter(({ label }) => label).map(({ time }) => time / HOUR)).toEqual([0, 4]);
});
