/*
 * Checks how a reply about recordings is turned into answers for one moment: which reason counts,
 * how far beside a recording a time may lie, and which inputs share recordings. The spans overlap,
 * come unsorted and include two unusable ones.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { stretchesOf } from './stretches';

const { MetadataInformation, MetadataItem, Metadata } = KZWEB2;
const minute = (count: number) => new Date(Date.UTC(2026, 2, 1) + count * 60_000);
const recorderOf = (id: string) =>
  new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', id, false, '0x1');

test('the weightiest reason counts, in whatever order the stretches come, and for a view that of its camera', () => {
  const recorder = recorderOf('1');
  const gate = new KZWEB2.Camera(recorder, 7, 0, 'Gate');
  // Its own number differs, so it finds recordings only by way of its source camera.
  const view = Object.assign(new KZWEB2.Camera(recorder, 9, 0, 'Gate'), { sourceCamera: gate });
  // Both carry number 7 like gate, but one is of another kind and the other of another recorder,
  // so neither may get its recordings.
  const microphone = new KZWEB2.AudioDevice(recorder, 7);
  const elsewhere = new KZWEB2.Camera(recorderOf('2'), 7, 0, 'Yard');
  const recorded = stretchesOf(
    new Metadata([
      new MetadataInformation(gate, [
        new MetadataItem(minute(20), minute(30), ['motion']),
        new MetadataItem(minute(5), minute(6), ['alarm']),
        new MetadataItem(minute(0), minute(10), ['freeRun']),
        new MetadataItem(minute(4), minute(8), ['motion']),
        new MetadataItem(null, minute(50), ['alarm']),
        new MetadataItem(minute(45), minute(40), ['alarm']),
      ]),
    ]),
  );

  // Minute 5.5 lies in free run, motion and alarm, and alarm wins. Minute 42 has nothing, because
  // the span without a start and the one that ends before it starts are dropped.
  const flags = [2, 4.5, 5.5, 7, 12, 25, 42].map((count) => recorded.flagAt(view, minute(count)));
  expect(flags).toEqual(['freeRun', 'motion', 'alarm', 'motion', undefined, 'motion', undefined]);
  // Free run ends at minute 10, which is 60,000 ms before minute 11: a tolerance of 59,000 misses
  // it, and 60,000 just touches it.
  const beside = [0, 59_000, 60_000].map((tolerance) => recorded.isRecorded(gate, minute(11), tolerance));
  expect(beside).toEqual([false, false, true]);
  expect([microphone, elsewhere].map((input) => recorded.isRecorded(input, minute(5)))).toEqual([
    false,
    false,
  ]);
});
