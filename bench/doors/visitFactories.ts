import { factory } from '../../demo/site/factory';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { Visit } from '../lists/Visit';
import { serverKeyOf, storeSite } from '../storeSite';

/** The first of the four recorders. Its first camera has a bar with the locks of its first hall. */
export const FACTORY = factory().id;

const view = {
  name: '1x1',
  size: 1,
  items: [{ index: 0, serverKey: serverKeyOf(FACTORY), item: 1, type: ViewSlotItemTypes.camera }],
};

/** Shows the application on a phone that knows 2,000 sensors on 20 devices of 4 recorders. */
export const visitFactories = <Result>(
  pages: string,
  measure: (visit: Visit) => Promise<Result>,
): Promise<Result> =>
  Visit.use(Array<'factory'>(4).fill('factory'), async (visit) => {
    await visit.page.addInitScript(storeSite(visit.installation.demo.url, view));
    await visit.start(`${pages}doors/page.html`);
    return measure(visit);
  });
