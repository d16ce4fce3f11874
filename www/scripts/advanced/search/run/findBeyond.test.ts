/*
 * Checks which stretch of a search findBeyond opens for somebody who goes past a given minute,
 * backwards or forwards. Each row names recorded stretches, a minute and a speed. These become a
 * Searched object over a fixed hour, and the range found is turned back into minutes for the
 * comparison. No web service is asked, since findBeyond works on the metadata alone.
 */
import { deviceClock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { findBeyond } from './findBeyond';

const { Metadata, MetadataInformation, MetadataItem } = KZWEB2;
const recorder = new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', '1', false, '0x1');
const minute = (count: number) => new Date(Date.UTC(2026, 2, 1) + count * 60_000);
const minutesOf = (time: Date) => (time.getTime() - minute(0).getTime()) / 60_000;

/** An hour of two cameras. */
function search(...recorded: readonly (readonly [number, number])[]) {
  const cameras = [7, 8].map((id) => new KZWEB2.Camera(recorder, id, 0, 'Gate'));
  const metadata = new Metadata(
    cameras.map((camera, own) => {
      // Stretches go to the two cameras in turn, so that neighbours in a row of the table lie on
      // different cameras and the answer has to be drawn from both.
      const items = recorded.filter((_stretch, index) => index % 2 === own);
      return new MetadataInformation(
        camera,
        items.map(([start, end]) => new MetadataItem(minute(start), minute(end), ['motion'])),
      );
    }),
  );
  const span = { start: minute(0), end: minute(60), clock: deviceClock };
  return { server: recorder, cameras, audioInputs: [], ...span, metadata };
}

// A step back opens two minutes at normal speed, so 30 gives 28 to 30. At -6400 the factor is
// capped at five, which makes ten minutes, 20 to 30. In the row with the gap, the stretch from 40
// on begins only at the edge and drops out, so the latest end is 20.
test.each([
  { what: 'some minutes', recorded: [[0, 60]], from: 30, speed: -100, found: [28, 30] },
  { what: 'more for who is quick', recorded: [[0, 60]], from: 30, speed: -6400, found: [20, 30] },
  { what: 'no more than was searched', recorded: [[-5, 60]], from: 1, speed: -100, found: [0, 1] },
  { what: 'nothing before that', recorded: [[-5, 60]], from: 0, speed: -100, found: undefined },
  {
    what: 'what lies before a gap',
    recorded: [
      [3, 4],
      [10, 20],
      [40, 50],
    ],
    from: 40,
    speed: -100,
    found: [18, 20],
  },
  { what: 'nothing before all recordings', recorded: [[40, 50]], from: 40, speed: -100, found: undefined },
  {
    what: 'what lies after a gap, to the end',
    recorded: [
      [0, 20],
      [50, 51],
      [40, 41],
    ],
    from: 20,
    speed: 100,
    found: [40, 60],
  },
  { what: 'nothing after all recordings', recorded: [[0, 20]], from: 20, speed: 100, found: undefined },
  { what: 'nothing after the end', recorded: [[0, 70]], from: 60, speed: 100, found: undefined },
] as const)(
  'from minute $from on at a speed of $speed, there is $what',
  ({ recorded, from, speed, found }) => {
    const range = findBeyond(search(...recorded), minute(from), { speed });
    // An undefined range passes through as it is, for the rows that expect nothing.
    expect(range && [minutesOf(range.start), minutesOf(range.end)]).toEqual(found);
  },
);
