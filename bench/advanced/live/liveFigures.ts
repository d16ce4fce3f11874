import type { Tell } from '../../runSections';
import { serveApplication } from '../../start/serveApplication';
import { measureGestures } from './gestureFigures';
import { measurePlaying } from './playFigures';
import { measureSilence } from './silenceFigures';
import { measureWall } from './wallFigures';
import { measureWork } from './workFigures';

/** Measures the live side of the browser client as it is shipped. */
export async function measureBrowserClientLiveFigures(tell: Tell, pages: string): Promise<void> {
  const { folder, close } = await serveApplication();
  try {
    await tell(measurePlaying(folder, pages)); // has the machine to itself
    await tell(measureSilence(folder));
    await tell(measureWall(folder));
    await tell(measureGestures(folder));
    await tell(measureWork(folder));
  } finally {
    await close();
  }
}
