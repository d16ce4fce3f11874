/*
 * Checks which time counts as the last picture of a search that reaches to second 100. Rows are
 * written in seconds and turned into milliseconds on the way in and out.
 */
import { expect, test } from 'vitest';
import { EventIndex } from './EventIndex';
import { findLastPicture } from './lastPicture';

/** Seconds. */
type Recording = [start: number, end: number];

const toItem = (recordings: readonly Recording[]) => {
  const events = recordings.map(([start, end]) => ({
    start: new Date(start * 1000),
    end: new Date(end * 1000),
  }));
  return { playable: new EventIndex(events) };
};

// With ends at 98 and 96, both within 5 seconds, the pictures lie one second earlier, at 97 and
// 95, and the earlier one counts. An end at 20 is 78 seconds behind and is left out.
test.each<{ name: string; cameras: Recording[][]; time?: number; recordedUntil?: number }>([
  { name: 'nothing was recorded', cameras: [[], []] },
  { name: 'a recording goes on', cameras: [[[0, 200]]], time: 99, recordedUntil: 100 },
  { name: 'cameras are written one by one', cameras: [[[0, 98]], [[0, 96]]], time: 95, recordedUntil: 98 },
  { name: 'one has stopped long before', cameras: [[[0, 98]], [[0, 20]]], time: 97, recordedUntil: 98 },
  {
    name: 'the last one is but a moment',
    cameras: [
      [
        [0, 20],
        [90, 90],
      ],
    ],
    time: 90,
    recordedUntil: 90,
  },
])('the last picture of a search, where $name', ({ cameras, time, recordedUntil }) => {
  const last = findLastPicture(cameras.map(toItem), 100_000);
  expect([last?.time, last?.recordedUntil]).toEqual(
    [time, recordedUntil].map((value) => value && value * 1000),
  );
});
