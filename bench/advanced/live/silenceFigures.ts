import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { DemoService } from '../../../demo/DemoService';
import { waitFor } from '../../../test/node/engines/waitFor';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Figure } from '../../Figure';
import { findSlowestPress, PRESSES } from '../../findSlowestPress';
import { ClientSite, listSystems, publish } from '../ClientSite';
import { showDepot } from './showDepot';

/** Milliseconds between two presses: sooner, they would count as a double click. */
const PAUSE = 600;

/** Milliseconds after which whoever has answered nothing counts as silent. */
const PATIENCE = 5000;

/** What two recorders that accept every request and answer none leave of the video and the commands of another one. */
export const measureSilence = (folder: string): Promise<Figure[]> =>
  ClientSite.use(
    folder,
    { recorders: ['depot'], hangingRecorders: 2 },
    async ({ demo, context, address }) => {
      const page = await context.newPage();
      await page.goto(address);
      const [depot, ...hanging] = await waitFor('the list of systems', async () => {
        const systems = await listSystems(page);
        return systems.length > 0 ? systems : undefined;
      });
      await publish(page, 'loadServer', depot?.id);
      await waitFor('the cameras', async () => (await listSystems(page)).some(({ isLoaded }) => isLoaded));
      await showDepot(page);

      await sleep(PATIENCE); // the first pictures take longer
      const alone = await steer(page, demo);
      for (const { id } of hanging) await publish(page, 'loadServer', id);
      await sleep(PATIENCE);
      const beside = await steer(page, demo);
      return [
        {
          name: 'pictures that still come beside two silent recorders',
          value: (100 * beside.rate) / alone.rate,
          limit: 95,
          isLeast: true,
          unit: '%',
          beside: `${beside.rate.toFixed(1)} a second`,
        },
        {
          name: `the slowest of ${PRESSES} PTZ presses to leave beside them`,
          value: beside.slowest,
          limit: 100,
          unit: 'ms',
          beside: `${alone.slowest} ms without them`,
        },
      ];
    },
  );

/** Presses again and again beside the video: gives the pictures a second, and the most milliseconds that a command has taken. */
async function steer(page: Page, demo: DemoService): Promise<{ rate: number; slowest: number }> {
  const box = await page.locator('.VideoPanel').first().boundingBox();
  if (!box) throw new Error('There is nothing to press.');
  await page.mouse.move(box.x + 0.9 * box.width, box.y + box.height / 2);
  const begin = Date.now();
  const slowest = await findSlowestPress(page, demo, PAUSE);
  const pictures = demo.requests(urls.video).filter(({ endedAt, isGivenUp }) => endedAt && !isGivenUp);
  return { rate: (1000 * pictures.length) / (Date.now() - begin), slowest };
}
