import {
  BROWSER_CLIENT_LIMIT,
  weighBrowserClient,
  weighFirstScreens,
} from '../../test/node/built/firstScreen';
import type { Figure } from '../Figure';
import type { Application } from '../start/serveApplication';
import { ClientSite } from './ClientSite';

/** What is fetched for the first screen, against that of the mobile client. */
export async function measureWeight({ url, folder }: Application): Promise<Figure> {
  const mobile = await ClientSite.use(folder, { recorders: ['northGate'] }, async ({ context, demo }) =>
    weighFirstScreens(await context.newPage(), url, demo.url),
  );
  const ours = await ClientSite.use(folder, { recorders: ['depot'] }, async ({ context, address }) =>
    weighBrowserClient(await context.newPage(), address),
  );
  const weight = Math.max(ours.systems.kilobytes, ours.live.kilobytes);
  const mobileWeight = Math.max(mobile.welcome.kilobytes, mobile.live.kilobytes);
  return {
    name: "JavaScript of the browser client's first screen, compressed, against the mobile client's",
    value: (100 * weight) / mobileWeight,
    limit: BROWSER_CLIENT_LIMIT,
    unit: '%',
    beside: `${weight.toFixed(1)} and ${mobileWeight.toFixed(1)} KB`,
  };
}
