import { expect, test } from 'vitest';
import { accessUnitsOf } from './accessUnits';
import { readClip } from './clipFiles';
import { CLIP_FRAMES, type ClipName, clips, KEY_FRAME_DISTANCE } from './clips';

/** The types of the NAL units in a frame: 1 a slice, 5 that of an IDR, 6 an SEI, 7 and 8 the parameter sets. */
function typesAt(index: number, name: ClipName): number[] {
  if (index % KEY_FRAME_DISTANCE !== 0) return [1];
  return index > 0 && clips[name].coding === 'intraRefresh' ? [7, 8, 6, 1] : [7, 8, 5];
}

test.each(Object.keys(clips) as ClipName[])('the committed clip %s is as the table says', (name) => {
  const frames = accessUnitsOf(readClip(name));
  const types = frames.map(({ nalUnits }) => nalUnits.map((nalUnit) => nalUnit.readUInt8() & 0x1f));
  expect(types).toEqual(Array.from({ length: CLIP_FRAMES }, (_, index) => typesAt(index, name)));
  expect(frames[0]?.nalUnits[0]?.[1]).toBe({ baseline: 66, main: 77, high: 100 }[clips[name].profile]);
});
