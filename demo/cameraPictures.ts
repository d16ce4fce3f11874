import type { Pictures } from './pictures/Pictures';
import type { Camera, Recorder } from './site/records';

/** In pixels; the quality goes from 1 to 10. */
export type PictureSize = { width: number; height: number; quality: number };

/** One for all web services of a process, so that each picture is drawn once. Its threads end with the process. */
let pictures: Promise<Pictures> | undefined;

async function openPictures(): Promise<Pictures> {
  const { Pictures } = await import('./pictures/Pictures'); // too much to load for tests that never look
  return new Pictures();
}

/** The picture of a camera at a moment, as a JPEG file. */
export async function drawPicture(
  { scene, name }: Camera,
  { minutesEastOfGreenwich }: Recorder,
  time: Date,
  { width, height, quality }: PictureSize,
): Promise<Buffer> {
  pictures ??= openPictures();
  return (await pictures).still({
    scene,
    name,
    width,
    height,
    quality: Math.min(95, 5 + 9 * quality),
    time: time.getTime(),
    minutesEastOfGreenwich,
  });
}

/** Whether something moves in a camera's picture. */
export async function hasMotion({ scene }: Camera, time: Date): Promise<boolean> {
  const { motionAt } = await import('./pictures/motion');
  return motionAt(scene, time.getTime());
}
