import type { RecorderName } from '../../demo/steering';
import { Visit } from '../lists/Visit';
import { readProbe } from '../start/Installation';
import { type StoredView, storeSite } from '../storeSite';

/** Shows a view on the live page of a phone, and gives that to `measure`, which can count what the page holds. */
export const visitLive = <Result>(
  application: string,
  recorders: readonly RecorderName[],
  view: StoredView,
  measure: (visit: Visit) => Promise<Result>,
): Promise<Result> =>
  Visit.use(recorders, async (visit) => {
    await visit.page.addInitScript(await readProbe('pendingTimers'));
    await visit.page.addInitScript(storeSite(visit.installation.demo.url, view));
    await visit.start(application);
    return measure(visit);
  });
