/*
 * Decodes a JPEG and draws it unscaled on a canvas of its own size, from which the pixels are
 * read.
 */
import { createCanvas, type ImageData, loadImage } from '@napi-rs/canvas';

export async function pixelsOf(jpeg: Buffer): Promise<ImageData> {
  const image = await loadImage(jpeg);
  const context = createCanvas(image.width, image.height).getContext('2d');
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, image.width, image.height);
}
