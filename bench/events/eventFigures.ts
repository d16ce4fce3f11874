import type { Tell } from '../runSections';
import { measureScripts } from '../start/scriptFigures';
import { serveApplication } from '../start/serveApplication';
import { measurePictures } from './pictureFigures';
import { measureReceipt } from './receiptFigures';
import { measureRest } from './restFigures';
import { measureStorms } from './stormFigures';
import { measureWayBack } from './wayBackFigures';

/** Measures what happens when the site calls, in the application as it is shipped. */
export async function measureEventFigures(tell: Tell, pages: string): Promise<void> {
  const application = await serveApplication();
  const { url } = application;
  try {
    await tell(measurePictures(url, pages)); // these two time the main thread, and so have the machine to themselves
    await tell(measureStorms(url));
    await Promise.all([measureReceipt(url), measureRest(url)].map(tell));
    await tell(measureWayBack(url));
    await tell(measureScripts(application));
  } finally {
    await application.close();
  }
}
