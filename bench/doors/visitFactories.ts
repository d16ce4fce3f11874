import { factory } from '../../demo/site/factory';
import type { LoggedRequest } from '../../demo/steering';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { Visit } from '../lists/Visit';
import { readProbe } from '../start/Installation';
import { serverKeyOf, storeSite } from '../storeSite';

/** The first of the four recorders. Its first camera has a bar with the locks of its first hall. */
export const FACTORY = factory().id;

const view = {
  name: '1x1',
  size: 1,
  items: [{ index: 0, serverKey: serverKeyOf(FACTORY), item: 1, type: ViewSlotItemTypes.camera }],
};

/** Whether the screen calls for a request: log-ins are kept alive on every page. */
export const isNoKeepAlive = ({ path }: LoggedRequest): boolean =>
  path !== urls.login && path !== urls.resourceKey;

/** Shows the application on a phone that knows 2,000 sensors on 20 devices of 4 recorders. */
export const visitFactories = <Result>(
  pages: string,
  measure: (visit: Visit) => Promise<Result>,
): Promise<Result> =>
  Visit.use(Array<'factory'>(4).fill('factory'), async (visit) => {
    await visit.page.addInitScript(await readProbe('pendingTimers'));
    await visit.page.addInitScript(storeSite(visit.installation.demo.url, view));
    await visit.start(`${pages}doors/page.html`);
    return measure(visit);
  });

/** Brings the panel of the live page into focus, where it has its bar. */
export async function openBar({ page }: Visit): Promise<void> {
  await page.getByRole('button', { name: /(^| - )Hall 1(,|$)/ }).click();
  await page.getByRole('button', { name: /, Hall 1 Door 1 Lock$/ }).waitFor();
}
