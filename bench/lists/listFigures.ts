import type { Figure } from '../Figure';
import { serveApplication } from '../start/serveApplication';
import { measureFrames } from './frameFigures';
import { measureRecorders, measureStatus } from './redrawFigures';
import { measureGroup, measureRows } from './rowFigures';
import { createCampuses, Visit } from './Visit';

/** Measures the lists of a site with 5,000 cameras, a fifth of them with a second stream, on a phone. */
export async function measureListFigures(pages: string): Promise<Figure[]> {
  const { url, close } = await serveApplication();
  const measure = (small: Visit) =>
    Visit.use(createCampuses(50), async (visit) => [
      ...(await measureRecorders(visit, url)),
      ...(await measureRows(visit)),
      ...(await measureFrames(visit, small)),
      ...(await measureStatus(visit, `${pages}lists/page.html`)),
      await measureGroup(visit),
    ]);
  try {
    return await Visit.use(createCampuses(1), async (small) => {
      await small.start(url);
      await small.open('Cameras');
      return measure(small);
    });
  } finally {
    await close();
  }
}
