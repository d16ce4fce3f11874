import { page } from 'vitest/browser';
import { loadPicture } from './loadPicture';
import { pixelsOf } from './pixelsOf';

/** What the eye sees of an element, whichever of its children shows it. */
export async function photograph(element: Element): Promise<ImageData> {
  const png = await page.screenshot({ element, save: false });
  return pixelsOf(await loadPicture(`data:image/png;base64,${png}`));
}
