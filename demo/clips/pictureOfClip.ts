import { timeOfFrame } from '../frameTimes';
import { everySecondLine } from '../pictures/everySecondLine';
import { motionBetween } from '../pictures/motion';
import type { Picture } from '../pictures/Picture';
import { CLIP_FRAMES, CLIP_HOUR, type Clip } from './clips';

/** Where a clip begins that shows the middle of something that happens. */
function startOf({ scene, frameRate }: Clip): number {
  const duration = timeOfFrame(CLIP_FRAMES, frameRate);
  const hour = motionBetween(scene, CLIP_HOUR.start, CLIP_HOUR.start + CLIP_HOUR.duration);
  const motion = hour.find(({ start, end }) => end - start > duration);
  if (!motion) throw new Error(`Nothing moves for long enough in the scene "${scene}".`);
  return (motion.start + motion.end - duration) / 2;
}

/**
 * What a frame of a clip shows, counted from 0. Without a name it has no caption, whose clock would be wrong whenever the
 * clip is played.
 */
export function pictureOfClip(clip: Clip, index: number, quality: number): Picture {
  const { scene, width, height, frameRate, firstNumber, hasHalfLines } = clip;
  const time = startOf(clip) + timeOfFrame(index, frameRate);
  return {
    scene,
    width,
    height,
    quality,
    time,
    sight: hasHalfLines ? everySecondLine(clip) : undefined,
    number: firstNumber === undefined ? undefined : firstNumber + index,
  };
}
