import type { Figure } from '../../Figure';
import { serveApplication } from '../../start/serveApplication';
import { measureEdits } from './editFigures';
import { measureAdministrationAtRest } from './restFigures';
import { measureSearchSessions } from './sessionFigures';

/** Measures search and administration in the browser client as it is shipped. */
export async function measureClientSearchFigures(): Promise<Figure[]> {
  const { folder, close } = await serveApplication();
  try {
    return [
      ...(await measureSearchSessions(folder)),
      ...(await measureEdits(folder)),
      ...(await measureAdministrationAtRest(folder)),
    ];
  } finally {
    await close();
  }
}
