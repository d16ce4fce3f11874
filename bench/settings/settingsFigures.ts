import type { Figure } from '../Figure';
import { createCampuses, Visit } from '../lists/Visit';
import { readProbe } from '../start/Installation';
import { serveApplication } from '../start/serveApplication';
import { storeSite } from '../storeSite';
import { measureBackup } from './backupFigures';
import { measurePreview } from './previewFigures';
import { measureSliders, YARD } from './sliderFigures';

/** Measures the pages of settings and of a camera on a phone, with the site of 5,000 cameras stored. */
export async function measureSettingsFigures(pages: string): Promise<Figure[]> {
  const { url, close } = await serveApplication();
  try {
    const large = await Visit.use(createCampuses(50), async (visit) => {
      await visit.page.addInitScript(await readProbe('settings/shareSheet'));
      await visit.page.addInitScript(storeSite(visit.installation.demo.url, YARD));
      await visit.start(url);
      return [...(await measureSliders(visit)), await measureBackup(visit, pages)];
    });
    return [...large, ...(await measurePreview(url))];
  } finally {
    await close();
  }
}
