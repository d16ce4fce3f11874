/*
 * Weighs the scripts of the browser client's "Systems" and "Live" screens on a site with one
 * recorder, and turns both weights into a single figure.
 */
import { BROWSER_CLIENT_LIMIT, weighBrowserClient } from '../../test/node/built/firstScreen';
import type { Figure } from '../Figure';
import type { Application } from '../start/serveApplication';
import { ClientSite } from './ClientSite';

/** What is fetched for the first screen. */
export async function measureWeight({ folder }: Application): Promise<Figure> {
  const { systems, live } = await ClientSite.use(
    folder,
    { recorders: ['depot'] },
    async ({ context, address }) => weighBrowserClient(await context.newPage(), address),
  );
  // The heavier screen counts, so neither can hide behind the other: 80 and 95 KB give 95.
  return {
    name: "JavaScript of the browser client's first screen, compressed",
    value: Math.max(systems.kilobytes, live.kilobytes),
    limit: BROWSER_CLIENT_LIMIT,
    unit: 'KB',
    beside: `"Systems" ${systems.kilobytes.toFixed(1)} KB, "Live" ${live.kilobytes.toFixed(1)} KB`,
  };
}
