/*
 * Takes four groups of search figures in turn from one application server; the first three share
 * one set of test rooms, and the last gets only the address and starts when those are done.
 */
import { withTestRooms } from '../live/testRooms';
import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { measurePlaying } from './playFigures';
import { measureScrubbing } from './scrubFigures';
import { measureSessions } from './sessionFigures';
import { measureTimeline } from './timelineFigures';

/** Measures searches in recordings, with the application as it is shipped. */
export async function measureSearchFigures(tell: Tell, pages: string): Promise<void> {
  const { url, close } = await serveApplication();
  try {
    await withTestRooms(async (demo) => {
      await tell(measureTimeline(url, demo));
      await tell(measureScrubbing(url, pages, demo));
      await tell(measurePlaying(url, pages, demo));
    });
    await tell(measureSessions(url));
  } finally {
    // Runs after a failed measurement too, since the server would otherwise outlive it.
    await close();
  }
}
