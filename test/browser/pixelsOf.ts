/** The pixels of a loaded picture. One of another origin must have been asked for with `crossOrigin`. */
export function pixelsOf(picture: HTMLImageElement): ImageData {
  const { naturalWidth: width, naturalHeight: height } = picture;
  const context = new OffscreenCanvas(width, height).getContext('2d');
  if (!context) throw new Error('Pixels cannot be read.');
  context.drawImage(picture, 0, 0);
  return context.getImageData(0, 0, width, height);
}
