import type { Figure } from '../Figure';
import { serveApplication } from '../start/serveApplication';
import { measureAddresses } from './addressFigures';
import { measureLeftovers } from './leftoverFigures';
import { measureStarts } from './startFigures';
import { measureWeight } from './weightFigure';

/** Measures the browser client as it is shipped, served by a web service. */
export async function measureBrowserClientFigures(): Promise<Figure[]> {
  const application = await serveApplication();
  const { folder } = application;
  try {
    return [
      ...(await measureStarts(folder)), // times the page, and so has the machine to itself
      await measureWeight(application),
      ...(await measureAddresses(folder)),
      ...(await measureLeftovers(folder)),
    ];
  } finally {
    await application.close();
  }
}
