import type { Figure } from '../Figure';
import { serveApplication } from '../start/serveApplication';
import { measureFirstPicture } from './firstPictureFigure';
import { measureGestures } from './gestureFigures';
import { measureLeftovers } from './leftoverFigures';
import { measurePlaying } from './playFigures';
import { withTestRooms } from './testRooms';
import { measureInWebKit } from './webKitFigure';

/** Measures the live page of the application as it is shipped. */
export async function measureLiveFigures(pages: string): Promise<Figure[]> {
  const { url, close } = await serveApplication();
  try {
    return [
      await measureFirstPicture(url),
      ...(await withTestRooms(async (demo) => [
        ...(await measurePlaying(url, pages, demo)),
        await measureInWebKit(url, pages, demo),
        ...(await measureGestures(url, demo)),
      ])),
      ...(await measureLeftovers(url)),
    ];
  } finally {
    await close();
  }
}
