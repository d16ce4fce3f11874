import { expect, test } from 'vitest';
import { accessUnitsOf } from './accessUnits';
import { readClip } from './clipFiles';
import { CLIP_FRAMES, type ClipName, clips, KEY_FRAME_DISTANCE } from './clips';

test.each(Object.keys(clips) as ClipName[])('the committed clip of %s is as the table says', (name) => {
  const frames = accessUnitsOf(readClip(name));
  const types = frames.map(({ nalUnits }) => nalUnits.map((nalUnit) => nalUnit.readUInt8() & 0x1f));
  expect(types).toEqual(
    Array.from({ length: CLIP_FRAMES }, (_, index) => (index % KEY_FRAME_DISTANCE === 0 ? [7, 8, 5] : [1])),
  );
  expect(frames[0]?.nalUnits[0]?.[1]).toBe({ baseline: 66, main: 77, high: 100 }[clips[name].profile]);
});
