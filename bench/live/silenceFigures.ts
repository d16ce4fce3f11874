/*
 * Finds out whether recorders that have stopped answering slow down one that still does. A page
 * shows two cameras of the depot and one of each warehouse; the rate of the depot's pictures is
 * taken before and after the warehouses are held, and the slowest PTZ press is timed at the end.
 * All counts come from the requests that the demo service has recorded, not from what the page
 * displays.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { DemoService } from '../../demo/DemoService';
import { cameraIds } from '../../demo/site/depot/cameras';
import { waitFor } from '../../test/node/engines/waitFor';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';
import { findSlowestPress, PRESSES } from '../findSlowestPress';
import { Visit } from '../lists/Visit';
import { type StoredView, serverKeyOf, storeSite } from '../storeSite';

const DEPOT = 2;

/** Those that fall silent, and a camera of theirs. */
const WAREHOUSES = [12, 112];
const FRONT_DOOR = 771;

const SECONDS = 10;

/** Milliseconds after which whoever has answered nothing counts as silent. */
const PATIENCE = 10_000;

/**
 * Both warehouses use the same camera id, so only the server key tells their panels apart.
 */
const shown = [
  ...[cameraIds.yard, cameraIds.mainGate].map((item) => ({ recorder: DEPOT, item })),
  ...WAREHOUSES.map((recorder) => ({ recorder, item: FRONT_DOOR })),
];

const view: StoredView = {
  name: '2x2',
  size: 4,
  items: shown.map(({ recorder, item }, index) => ({
    index,
    serverKey: serverKeyOf(recorder),
    item,
    type: ViewSlotItemTypes.camera,
  })),
};

/** What two recorders that accept every request and answer none leave of the video and the commands of another one. */
export const measureSilence = (application: string): Promise<Figure[]> =>
  Visit.use(['depot', 'warehouse', 'warehouse'], async (visit) => {
    const { page, installation } = visit;
    const { demo } = installation;
    // The route and the stored view have to be set before the visit starts, as they only affect
    // sockets and documents opened later.
    await page.routeWebSocket(/./, (socket) => socket.close()); // so that pictures are polled
    await page.addInitScript(storeSite(demo.url, view));
    await visit.start(application);
    await waitFor('video', () => countPictures(demo) > 0);
    // This rate is the measure for the later one, so it must be taken while every recorder still
    // answers. With 5 pictures a second here and 4.8 afterwards, the figure is 96 %, just above
    // the limit.
    const alone = await measureRate(demo);
    for (const recorder of WAREHOUSES) demo.hold({ path: '*', recorder });
    await sleep(PATIENCE);
    const beside = await measureRate(demo);
    return [
      {
        name: 'polled pictures that still come beside two silent recorders',
        value: (100 * beside) / alone,
        limit: 95,
        isLeast: true,
        unit: '%',
        beside: `${beside} a second`,
      },
      {
        name: `the slowest of ${PRESSES} PTZ presses to leave beside them`,
        value: await steer(page, demo),
        limit: 100,
        unit: 'ms',
      },
    ];
  });

/**
 * Only finished requests to the depot count. Those still pending, given up or sent to a warehouse
 * would hide a loss.
 */
const countPictures = (demo: DemoService): number =>
  demo
    .requests(urls.video)
    .filter(
      ({ query, endedAt, isGivenUp }) =>
        new URLSearchParams(query).get('s') === `${DEPOT}` && endedAt && !isGivenUp,
    ).length;

async function measureRate(demo: DemoService): Promise<number> {
  // Forgetting the earlier requests confines the count to this window: 50 pictures in its 10
  // seconds are 5 a second.
  demo.forgetRequests();
  await sleep(1000 * SECONDS);
  return countPictures(demo) / SECONDS;
}

/**
 * Called after the second rate has been read, so its click can't alter that count, and while the
 * warehouses are still held.
 */
async function steer(page: Page, demo: DemoService): Promise<number> {
  await page
    .getByRole('main')
    .getByRole('button', { name: /^Container Yard/ })
    .click();
  await page.getByRole('button', { name: 'Right', exact: true }).hover();
  return findSlowestPress(page, demo);
}
