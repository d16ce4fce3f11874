/**
 * Makes a small copy of a picture, as a data URL, and closes it. A canvas could be kept as well, but browsers may empty one that
 * nobody sees.
 *
 * @param mostPixels of its longer side
 */
export function shrink(picture: ImageBitmap, mostPixels: number): string {
  const scale = Math.min(1, mostPixels / Math.max(picture.width, picture.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(picture.width * scale);
  canvas.height = Math.ceil(picture.height * scale);
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  return canvas.toDataURL();
}
