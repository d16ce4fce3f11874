import type { Figure } from '../../Figure';
import { serveApplication } from '../../start/serveApplication';
import { measurePlaying } from './playFigures';
import { measureWork } from './workFigures';

/** Measures the live side of the browser client as it is shipped. */
export async function measureClientLiveFigures(pages: string): Promise<Figure[]> {
  const { folder, close } = await serveApplication();
  try {
    return [...(await measurePlaying(folder, pages)), ...(await measureWork(folder))];
  } finally {
    await close();
  }
}
