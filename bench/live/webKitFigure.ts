/*
 * Compares how many frames the counter in two WebKit pages gains over the same length of time, and
 * gives the live page's share of the renderer's as a percentage. Both pages go through one
 * counting helper and run side by side, so they compete for the same machine. Only the live page
 * needs a step beforehand, which stores the view it is to show.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { DemoService } from '../../demo/DemoService';
import { EnginePage } from '../../test/node/engines/EnginePage';
import { waitFor } from '../../test/node/engines/waitFor';
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Figure } from '../Figure';
import { readProbe } from '../start/Installation';
import { storeSite } from '../storeSite';
import { viewOf } from './testRooms';

const TABLET = { width: 1024, height: 768 };
const SECONDS = 10;

/** Plays four cameras in WebKit: on the live page and, at the same time, on the renderer's. */
export async function measureInWebKit(
  application: string,
  pages: string,
  demo: DemoService,
): Promise<Figure> {
  demo.limitFormats(cameraFormats.h264);
  const query = new URLSearchParams({ service: demo.url, panels: '4', kind: 'websocket-h264' });
  const [live, renderer] = await Promise.all([
    countFrames(application, async (page) => {
      await page.goto(`${application}error.html`); // shares the storage, and starts nothing
      await page.evaluate(`(() => { ${storeSite(demo.url, viewOf(4))} })()`);
    }),
    countFrames(`${pages}video/players.html?${query}`),
  ]);
  // With 570 frames against 600 the value is 95, which is the limit; `isLeast` makes that a lower
  // bound.
  return {
    name: "frames of four cameras on the live page in WebKit, against the renderer's page",
    value: (100 * live) / renderer,
    limit: 95,
    isLeast: true,
    unit: '%',
    beside: `${live} and ${renderer} in ${SECONDS} seconds`,
  };
}

const countFrames = (url: string, prepare?: (page: EnginePage) => Promise<void>): Promise<number> =>
  EnginePage.use('webkit', TABLET, async (page) => {
    await prepare?.(page);
    await page.goto(url);
    await page.evaluate(`(() => { ${await readProbe('live/frames')} })()`);
    const count = () => page.evaluate<number>('countFrames()');
    // Keeps the start of the streams out of the figure: the measured span begins once the counter
    // has passed 60.
    await waitFor('four cameras', async () => (await count()) > 4 * 15);
    const before = await count();
    await sleep(1000 * SECONDS);
    return (await count()) - before;
  });
