import type { Figure } from '../Figure';
import { withTestRooms } from '../live/testRooms';
import { serveApplication } from '../start/serveApplication';
import { measurePlaying } from './playFigures';
import { measureScrubbing } from './scrubFigures';
import { measureSessions } from './sessionFigures';
import { measureTimeline } from './timelineFigures';

/** Measures searches in recordings, with the application as it is shipped. */
export async function measureSearchFigures(pages: string): Promise<Figure[]> {
  const { url, close } = await serveApplication();
  try {
    return [
      ...(await withTestRooms(async (demo) => [
        ...(await measureTimeline(url, demo)),
        ...(await measureScrubbing(url, pages, demo)),
        ...(await measurePlaying(url, pages, demo)),
      ])),
      ...(await measureSessions(url)),
    ];
  } finally {
    await close();
  }
}
