/*
 * Runs the list measurements on one large visit, while a small visit stays open beside it for
 * comparison. Their order matters, since each finds the page as the one before left it.
 */
import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { measureFrames } from './frameFigures';
import { measureRecorders, measureStatus } from './redrawFigures';
import { measureRenewal } from './renewalFigures';
import { measureGroup, measureRows } from './rowFigures';
import { createCampuses, Visit } from './Visit';

/** Measures the lists of a site with 5,000 cameras, a fifth of them with a second stream, on a phone. */
export async function measureListFigures(tell: Tell, pages: string): Promise<void> {
  const { url, close } = await serveApplication();
  const measure = (small: Visit) =>
    Visit.use(createCampuses(50), async (visit) => {
      await tell(measureRecorders(visit, url));
      await tell(measureRows(visit));
      await tell(measureFrames(visit, small));
      await tell(measureRenewal(visit));
      // Loads another page into the visit, so whatever needs the application comes before it.
      await tell(measureStatus(visit, `${pages}lists/page.html`));
      await tell(measureGroup(visit));
    });
  try {
    await Visit.use(createCampuses(1), async (small) => {
      // The frame figures scroll this list without opening it, so it has to be on the screen
      // first.
      await small.start(url);
      await small.open('Cameras');
      await measure(small);
    });
  } finally {
    await close();
  }
}
