import { range, uniq } from 'es-toolkit';
import { page } from 'vitest/browser';
import { photograph } from './photograph';

/** Pixels from the edge that are looked at. */
const DEPTH = 12;

/** The colours that the eye passes from the left edge of an element inwards, such as "#ff0000", each once. */
export async function coloursAtEdge(element: Element): Promise<string[]> {
  await page.viewport(640, 480); // a larger window is shown smaller, which would mix them
  const { data, width, height } = await photograph(element);
  const row = width * Math.floor(height / 2);
  return uniq(
    range(row, row + DEPTH).map((pixel) => {
      const parts = [...data.slice(4 * pixel, 4 * pixel + 3)];
      return `#${parts.map((part) => part.toString(16).padStart(2, '0')).join('')}`;
    }),
  );
}
