import type { Tell } from '../../runSections';
import { serveApplication } from '../../start/serveApplication';
import { measureEdits } from './editFigures';
import { measureFrames } from './frameFigures';
import { measureAdministrationAtRest } from './restFigures';
import { measureSearchSessions } from './sessionFigures';
import { measureTimeline } from './timelineFigures';

/** Measures search and administration in the browser client as it is shipped. */
export async function measureBrowserClientSearchFigures(tell: Tell): Promise<void> {
  const { folder, close } = await serveApplication();
  try {
    await tell(measureTimeline(folder)); // has the machine to itself
    await tell(measureFrames(folder));
    await tell(measureSearchSessions(folder));
    await tell(measureEdits(folder));
    await tell(measureAdministrationAtRest(folder));
  } finally {
    await close();
  }
}
