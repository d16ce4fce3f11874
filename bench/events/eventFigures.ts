import type { Figure } from '../Figure';
import { measureScripts } from '../start/scriptFigures';
import { serveApplication } from '../start/serveApplication';
import { measureRest } from './restFigures';

/** Measures what happens when the site calls, in the application as it is shipped. */
export async function measureEventFigures(): Promise<Figure[]> {
  const application = await serveApplication();
  try {
    return [...(await measureRest(application.url)), ...(await measureScripts(application))];
  } finally {
    await application.close();
  }
}
