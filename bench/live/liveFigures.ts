/*
 * Runs the measurements of the live page strictly one after another against one served copy of the
 * application, so that they don't compete for the processor. Playing, WebKit and gestures share
 * the demo service of the test rooms, while the others are given only the address.
 */
import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { measureFirstPicture } from './firstPictureFigure';
import { measureGestures } from './gestureFigures';
import { measureLeftovers } from './leftoverFigures';
import { measurePlaying } from './playFigures';
import { measureSilence } from './silenceFigures';
import { measureStreams } from './streams/streamFigures';
import { withTestRooms } from './testRooms';
import { measureInWebKit } from './webKitFigure';

/** Measures the live page of the application as it is shipped. */
export async function measureLiveFigures(tell: Tell, pages: string): Promise<void> {
  const { url, close } = await serveApplication();
  try {
    await measureStreams(tell, url);
    await tell(measureFirstPicture(url));
    await withTestRooms(async (demo) => {
      await tell(measurePlaying(url, pages, demo));
      await tell(measureInWebKit(url, pages, demo));
      await tell(measureGestures(url, demo));
    });
    await tell(measureSilence(url));
    await tell(measureLeftovers(url));
  } finally {
    // The server is closed even when a measurement throws, and not before the last one has been
    // awaited.
    await close();
  }
}
