/*
 * Measures sliders and then the backup in one visit with a stored site, and the camera preview
 * afterwards in visits of its own. One application server serves them and is closed at the end,
 * even after a failure.
 */
import { createCampuses, Visit } from '../lists/Visit';
import type { Tell } from '../runSections';
import { readProbe } from '../start/Installation';
import { serveApplication } from '../start/serveApplication';
import { storeSite } from '../storeSite';
import { measureBackup } from './backupFigures';
import { measurePreview } from './previewFigures';
import { measureSliders, YARD } from './sliderFigures';

/** Measures the pages of settings and of a camera on a phone, with the site of 5,000 cameras stored. */
export async function measureSettingsFigures(tell: Tell, pages: string): Promise<void> {
  const { url, close } = await serveApplication();
  try {
    await Visit.use(createCampuses(50), async (visit) => {
      // Init scripts run only in documents that load after they are added, so both have to be
      // registered before the visit starts.
      await visit.page.addInitScript(await readProbe('settings/shareSheet'));
      await visit.page.addInitScript(storeSite(visit.installation.demo.url, YARD));
      await visit.start(url);
      await tell(measureSliders(visit));
      await tell(measureBackup(visit, pages));
    });
    await tell(measurePreview(url));
  } finally {
    await close();
  }
}
