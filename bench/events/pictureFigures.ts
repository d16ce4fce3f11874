import { setTimeout as sleep } from 'node:timers/promises';
import { range } from 'es-toolkit';
import { chromium, type Page } from 'playwright';
import type { DemoService } from '../../demo/DemoService';
import { findChromium } from '../../scripts/chromium.mjs';
import { FIRST_PICTURE } from '../../test/node/built/firstScreen';
import { waitFor } from '../../test/node/engines/waitFor';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { cameraFormats, VideoPushMessageTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import { PHONE } from '../start/Installation';
import { PROFILE } from './createProfile';
import { DISPLAY, TEST_ROOM, visitEvents } from './visitEvents';

const RUNS = 12;

/** Seconds for which an event's camera is shown. */
const TIMEOUT = 3;

/** Milliseconds after which the page that was opened for a picture has loaded all else. */
const RESTING_TIME = 500;

/** From the reply that tells of an event or a pushed view to its first picture, against a player that begins at once. */
export const measurePictures = (application: string, pages: string): Promise<Figure[]> =>
  visitEvents(
    application,
    { links: range(1, RUNS + 2).map((value) => ({ value, timeout: TIMEOUT })), display: true },
    async ({ visit: { page, installation }, trigger }) => {
      begin();
      const { demo } = installation;
      demo.limitFormats(cameraFormats.h264);
      // In the same browser, one of the two would be hidden, and would pause.
      const browser = await chromium.launch({ executablePath: findChromium() });
      const bare = await browser.newPage({ viewport: PHONE });
      await bare.goto(`${pages}events/player.html?${new URLSearchParams({ service: demo.url })}`);

      const compare = async (
        name: string,
        path: string,
        call: (camera: number) => void,
        leave?: () => Promise<unknown>,
      ): Promise<Figure> => {
        const runs: { own: number; bare: number }[] = [];
        for (const camera of range(1, RUNS + 2)) {
          const own = await timePicture(page, path, () => call(camera));
          await leave?.();
          await waitForNone(page);
          runs.push({ own, bare: await timeBare(bare, camera) });
        }
        const [, ...counted] = runs; // the first one loads what is loaded once
        return {
          name,
          value: medianOf(counted.map((run) => run.own)) / medianOf(counted.map((run) => run.bare)),
          limit: 1.3,
          unit: '×',
          beside: counted.map((run) => `${run.own.toFixed()} : ${run.bare.toFixed()}`).join(', '),
        };
      };

      const figures = [
        await compare(
          "time from the reply with an event to its camera's first picture, against a bare player",
          `${urls.eventMonitoring}/${PROFILE}`,
          (camera) => trigger(camera - 1, camera),
        ),
        await compare(
          'the same from the reply with a pushed view',
          `${urls.videopush}/${DISPLAY}`,
          (camera) => push(demo, camera),
          () => page.getByRole('button', { name: 'Back', exact: true }).click(),
        ),
      ];
      await browser.close();
      return figures;
    },
  );

/** Times from the answer to the first check that is sent after something has happened, to the picture that follows. */
async function timePicture(page: Page, path: string, happen: () => void): Promise<number> {
  const from = await page.evaluate<number>('performance.clearResourceTimings(), performance.now()');
  happen();
  return page.evaluate<number>(`${FIRST_PICTURE}.then((drawnAt) => {
    const isCheck = ({ name, startTime }) => name.includes('${path}') && startTime > ${from};
    return drawnAt - performance.getEntriesByType('resource').find(isCheck).responseEnd;
  })`);
}

async function timeBare(page: Page, camera: number): Promise<number> {
  const time = await page.evaluate<number>(
    `(async () => { const begunAt = play(${camera}); return (await ${FIRST_PICTURE}) - begunAt; })()`,
  );
  await page.evaluate('stop()');
  return time;
}

const waitForNone = async (page: Page) => {
  await waitFor('the end of the picture', () =>
    page.evaluate("!document.querySelector('canvas[data-shown], video[data-shown]')"),
  );
  await sleep(RESTING_TIME);
};

function push(demo: DemoService, camera: number): void {
  const item = { id: camera, server: TEST_ROOM, type: ViewSlotItemTypes.camera, slot: 0 };
  const content = { layout: 1, items: [item] };
  demo.pushTo(DISPLAY, { type: VideoPushMessageTypes.liveViews, sender: 'Bench', content });
}
