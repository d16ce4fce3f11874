import { setTimeout as sleep } from 'node:timers/promises';
import { waitFor } from '../../test/node/engines/waitFor';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { digitalPtzTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { countHeld, stopMotion } from '../countHeld';
import type { Figure } from '../Figure';
import { createCampuses, type Visit } from '../lists/Visit';
import { PHONE } from '../start/Installation';
import { type StoredView, serverKeyOf } from '../storeSite';
import { visitLive } from './visitLive';

/** The depot, and its camera with a fisheye lens. */
const DEPOT = 2;
const CANTEEN = 2305;

/** Half of them go back, so that the last page is the first. */
const SWIPES = 500;

/** Screens a second. */
const FLING = 80;

/** Milliseconds in which the status is asked for once, and all that ends has ended. */
const RESTING_TIME = 8000;

/** What the live page leaves open: after many swipes, after a long way through all cameras, and when it goes. */
export const measureLeftovers = async (application: string): Promise<Figure[]> => [
  ...(await visitLive(application, ['depot'], fisheyeView, async (visit) => {
    const { demo } = visit.installation;
    await waitFor('the fisheye view', () => demo.openViews(DEPOT).length > 0);
    stopMotion(demo);
    let place: string | undefined;
    const swiping = await measureGrowth(visit, `${SWIPES} swipes`, async (share) => {
      await swipe(visit, share * SWIPES);
      // A quick one may be lost, and each page has other doors and triggers over its cameras.
      place ??= await readPlace(visit);
      while ((await readPlace(visit)) !== place) await swipe(visit, 1);
    });
    return [swiping, await measureLeaving(visit)];
  })),
  ...(await visitLive(application, createCampuses(50), scrollView, async (visit) => {
    stopMotion(visit.installation.demo);
    const list = 'document.querySelector(\'[data-page="live"] li\').parentElement';
    const screens = (await visit.page.evaluate<number>(`${list}.offsetHeight`)) / PHONE.height;
    return [
      await measureGrowth(visit, 'a way through 5,000 cameras and back', async (share) => {
        await visit.scroll(share * screens, FLING);
        await visit.scroll(-share * screens, FLING);
      }),
    ];
  })),
];

const scrollView: StoredView = { name: 'ScrollView Layout', size: 1, items: [] };
const fisheyeView: StoredView = {
  name: '2x2',
  size: 4,
  items: [
    {
      index: 0,
      serverKey: serverKeyOf(DEPOT),
      item: CANTEEN,
      type: ViewSlotItemTypes.camera,
      digitalPtz: { type: digitalPtzTypes.dewarp },
    },
  ],
};

/** @param act does a share of it; the first tenth makes what is made once and kept */
async function measureGrowth(
  visit: Visit,
  what: string,
  act: (share: number) => Promise<void>,
): Promise<Figure> {
  await act(0.1);
  const before = await countOpen(visit);
  await act(1);
  const after = await countOpen(visit);
  const growth = Object.entries(after).map(([name, count]) => ({
    name,
    count: count - (before[name] ?? 0),
  }));
  return {
    name: `streams, status subscriptions, fisheye views, timers, listeners and elements left by ${what}`,
    value: Math.max(...growth.map(({ count }) => count)),
    limit: 0,
    unit: '',
    beside: growth.map(({ name, count }) => `${name} ${count}`).join(', '),
  };
}

async function countOpen({
  page,
  installation: { demo },
  recorders,
}: Visit): Promise<Record<string, number>> {
  demo.forgetRequests();
  await sleep(RESTING_TIME);
  const polled = demo
    .requests(urls.status)
    .flatMap(({ query }) => query.filter(([name]) => name === 'camera'));
  return {
    streams: demo.openStreams(),
    polled: new Set(polled.map(String)).size,
    views: recorders.includes('depot') ? demo.openViews(DEPOT).length : 0,
    ...(await countHeld(page)),
  };
}

async function measureLeaving(visit: Visit): Promise<Figure> {
  const { streams, polls } = await countLeft(visit);
  return {
    name: 'streams and status requests after the live page has gone',
    value: streams + polls,
    limit: 0,
    unit: '',
    beside: `${streams} and ${polls}`,
  };
}

/** Goes to a page without video, and counts what is still open and asked for there. */
export async function countLeft({ page, installation: { demo } }: Visit) {
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Manage Servers', exact: true }).click();
  await page.getByRole('heading', { name: 'Servers', exact: true }).waitFor();
  await sleep(1000);
  demo.forgetRequests();
  await sleep(RESTING_TIME);
  return { streams: demo.openStreams(), polls: demo.requests(urls.status).length };
}

/** Which of the live pages is shown. */
async function readPlace({ page }: Visit): Promise<string | undefined> {
  await sleep(1000); // it glides into its place
  return page.evaluate<string | undefined>(
    `document.querySelector('[data-page="live"] p[role="status"]')?.textContent`,
  );
}

/** Quick ones with the mouse, half of them forward and half back. */
async function swipe({ page: { mouse } }: Visit, times: number): Promise<void> {
  const { width, height } = PHONE;
  for (let time = 0; time < times; time++) {
    const way = time < times / 2 ? -1 : 1;
    await mouse.move(width / 2, height / 2);
    await mouse.down();
    await mouse.move(width / 2 + way * (width / 4), height / 2);
    await mouse.move(width / 2 + way * 0.45 * width, height / 2);
    await mouse.up();
  }
}
