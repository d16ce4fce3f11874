import type { Figure } from '../Figure';
import { measureScripts } from '../start/scriptFigures';
import { serveApplication } from '../start/serveApplication';
import { measurePictures } from './pictureFigures';
import { measureReceipt } from './receiptFigures';
import { measureRest } from './restFigures';
import { measureStorms } from './stormFigures';
import { measureWayBack } from './wayBackFigures';

/** Measures what happens when the site calls, in the application as it is shipped. */
export async function measureEventFigures(pages: string): Promise<Figure[]> {
  const application = await serveApplication();
  const { url } = application;
  try {
    return [
      ...(await measurePictures(url, pages)), // these two time the main thread, and so have the machine to themselves
      ...(await measureStorms(url)),
      ...(await Promise.all([measureReceipt(url), measureRest(url)])).flat(),
      ...(await measureWayBack(url)),
      ...(await measureScripts(application)),
    ];
  } finally {
    await application.close();
  }
}
