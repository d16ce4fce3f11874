import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { measureAddresses } from './addressFigures';
import { measureLeftovers } from './leftoverFigures';
import { measureStarts } from './startFigures';
import { measureWeight } from './weightFigure';

/** Measures the browser client as it is shipped, served by a web service. */
export async function measureBrowserClientFigures(tell: Tell): Promise<void> {
  const application = await serveApplication();
  const { folder } = application;
  try {
    await tell(measureStarts(folder)); // times the page, and so has the machine to itself
    await tell(measureWeight(application));
    await tell(measureAddresses(folder));
    await tell(measureLeftovers(folder));
  } finally {
    await application.close();
  }
}
