import { page } from 'vitest/browser';
import { loadPicture } from '../../../test/browser/loadPicture';

/** What the eye sees of an element, whichever of its children shows it. */
export async function photograph(element: Element): Promise<ImageData> {
  const picture = await loadPicture(
    `data:image/png;base64,${await page.screenshot({ element, save: false })}`,
  );
  const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d');
  if (!context) throw new Error('Pixels cannot be read.');
  context.drawImage(picture, 0, 0);
  return context.getImageData(0, 0, picture.width, picture.height);
}
