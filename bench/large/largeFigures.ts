/*
 * Serves the application once for four groups of figures, taken one after the other, and closes it
 * even when one of them throws.
 */
import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { measureDesktop } from './desktopFigures';
import { measurePhone } from './phoneFigures';
import { measureFirstPictures, measurePlaying } from './pictureFigures';

/** Measures both clients with sixty recorders, beside themselves with a single one. */
export async function measureLargeSite(tell: Tell): Promise<void> {
  const application = await serveApplication();
  try {
    await tell(measureFirstPictures(application));
    await tell(measurePlaying(application));
    // The browser client is measured from the folder, the phone client from the address.
    await tell(measureDesktop(application.folder));
    await tell(measurePhone(application.url));
  } finally {
    await application.close();
  }
}
