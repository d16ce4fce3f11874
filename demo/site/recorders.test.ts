/*
 * Builds the recorders through `createRecorder` and compares what they tell with the clips and
 * with each other, which their types can't check.
 */
import { expect, test } from 'vitest';
import { clips } from '../clips/clips';
import type { RecorderName } from '../steering';
import { createRecorder, recorders } from './recorders';

test('the H.264 of every camera has the size and shape that its recorder tells', () => {
  const cameras = (Object.keys(recorders) as RecorderName[]).flatMap(
    (name) => createRecorder(name, { earlier: 0, h264: [], hasFurtherStreams: true }).cameras,
  );
  const differing = cameras.filter(({ clip, width, height, hasHalfLines }) => {
    const sent = clip && clips[clip];
    // Cameras without a clip pass. The comparison is strict, so leaving out `hasHalfLines` doesn't
    // match a clip that says false.
    return sent && (sent.width !== width || sent.height !== height || sent.hasHalfLines !== hasHalfLines);
  });
  expect(differing).toEqual([]);
});

test('no two recorders have a serial number or a hardware address in common, nor do those of a stranger', () => {
  const hardware = (Object.keys(recorders) as RecorderName[]).flatMap((name) =>
    [0, 1].flatMap((earlier) =>
      [false, true].flatMap((isStranger) => {
        // For North Gate, the serials are SN-1001, XN-1001, SN-1001-2 and XN-1001-2.
        const { system, macAddress } = createRecorder(name, { earlier, isStranger, h264: [] });
        return [system.serial, macAddress];
      }),
    ),
  );
  expect(new Set(hardware).size).toBe(hardware.length);
});
