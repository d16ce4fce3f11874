import { Refusal } from './Refusal';
import type { Camera } from './site/records';

/** In pixels; the quality goes from 1 to 10. */
export type PictureSize = { width: number; height: number; quality: number };

/** The picture of a camera at a moment, as a JPEG file. */
export async function drawPicture(_camera: Camera, _time: Date, _size: PictureSize): Promise<Buffer> {
  throw new Refusal('No picture', 503);
}

/** Whether something moves in a camera's picture. */
export async function hasMotion(_camera: Camera, _time: Date): Promise<boolean> {
  return false;
}
