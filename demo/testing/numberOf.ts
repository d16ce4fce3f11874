import { createCanvas, loadImage } from '@napi-rs/canvas';
import { readFrameNumber } from '../frameNumbers';

/** The number that a JPEG of a numbered camera carries. */
export async function numberOf(jpeg: Buffer): Promise<number> {
  const image = await loadImage(jpeg);
  const context = createCanvas(image.width, image.height).getContext('2d');
  context.drawImage(image, 0, 0);
  return readFrameNumber(context.getImageData(0, 0, image.width, image.height));
}
