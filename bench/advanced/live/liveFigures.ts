import type { Figure } from '../../Figure';
import { serveApplication } from '../../start/serveApplication';
import { measureGestures } from './gestureFigures';
import { measurePlaying } from './playFigures';
import { measureWall } from './wallFigures';
import { measureWork } from './workFigures';

/** Measures the live side of the browser client as it is shipped. */
export async function measureBrowserClientLiveFigures(pages: string): Promise<Figure[]> {
  const { folder, close } = await serveApplication();
  try {
    return [
      ...(await measurePlaying(folder, pages)), // has the machine to itself
      ...(await measureWall(folder)),
      ...(await measureGestures(folder)),
      ...(await measureWork(folder)),
    ];
  } finally {
    await close();
  }
}
