import type { Figure } from '../../Figure';
import { serveApplication } from '../../start/serveApplication';
import { measureEdits } from './editFigures';
import { measureFrames } from './frameFigures';
import { measureAdministrationAtRest } from './restFigures';
import { measureSearchSessions } from './sessionFigures';
import { measureTimeline } from './timelineFigures';

/** Measures search and administration in the browser client as it is shipped. */
export async function measureBrowserClientSearchFigures(): Promise<Figure[]> {
  const { folder, close } = await serveApplication();
  try {
    return [
      ...(await measureTimeline(folder)), // has the machine to itself
      ...(await measureFrames(folder)),
      ...(await measureSearchSessions(folder)),
      ...(await measureEdits(folder)),
      ...(await measureAdministrationAtRest(folder)),
    ];
  } finally {
    await close();
  }
}
