import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { DemoService } from '../../../demo/DemoService';
import type { LoggedRequest } from '../../../demo/steering';
import { waitFor } from '../../../test/node/engines/waitFor';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Figure } from '../../Figure';
import { readProbe } from '../../start/Installation';
import { ClientSite, publish } from '../ClientSite';
import { BusyClock } from './BusyClock';

/** Each lists more than a hundred cameras. */
const CAMPUSES = 13;

const PANELS = 16;
const STEPS = 100;

/** Milliseconds until the systems are asked again anyway. */
const STATUS_PERIOD = 6000;

const count = (name: string, value: number, limit: number): Figure => ({ name, value, limit, unit: '' });

/** Whether the work follows what has changed, and not all that there is. */
export const measureWork = async (folder: string): Promise<Figure[]> => [
  ...(await ClientSite.use(folder, { recorders: Array(CAMPUSES).fill('campus') }, async (site) => {
    const page = await openClient(site);
    return measureFilling(page, site.demo);
  })),
  ...(await ClientSite.use(folder, { recorders: ['testRoom'] }, async (site) => {
    const page = await openClient(site);
    await showMap(page);
    return [...(await measureMapSteps(page, site.demo)), await measureMotion(page, site.demo)];
  })),
];

async function openClient(site: ClientSite): Promise<Page> {
  const page = await site.context.newPage();
  await page.addInitScript(await readProbe('advanced/watchChanged'));
  await site.connectAll(page);
  await publish(page, 'modeChange', 'live');
  return page;
}

/** Fills all panels in one go, from two systems. */
async function measureFilling(page: Page, demo: DemoService): Promise<Figure[]> {
  await page.locator(`#layout${PANELS}`).click();
  await page.evaluate(
    `for (let panel = 0; panel < ${PANELS}; panel++) KZ.publish('attachItemPanel', panel, -1)`,
  );
  const rows = page.getByRole('treeitem');
  await waitFor('the rows of all cameras', async () => (await rows.count()) > 1500);
  await sleep(1000); // the panels were empty, and their systems are asked no more
  demo.forgetRequests();
  await page.evaluate(`(() => {
    globalThis.listChanged = watchChanged('[role=treeitem]:not([aria-expanded])');
    const systems = KZ.controller.state.serversInfo.map(({ instance }) => instance);
    for (let panel = 0; panel < ${PANELS}; panel++) {
      KZ.publish('attachItemPanel', panel, systems[panel % 2].cameras[panel]);
    }
  })()`);
  const isAboutPanels = ({ query }: LoggedRequest) => query.some(([name]) => name === 'camera');
  const findQuestions = () => demo.requests(urls.status).filter(isAboutPanels);
  await waitFor('the status', () => findQuestions().length >= 2);
  await sleep(STATUS_PERIOD / 2);
  const changed = await page.evaluate<number>('listChanged().length');
  return [
    count(`status requests for ${PANELS} cameras of two recorders`, findQuestions().length, 2),
    count(`rows, of ${await rows.count()}, that are changed by filling ${PANELS} panels`, changed, PANELS),
  ];
}

async function showMap(page: Page): Promise<void> {
  await waitFor('the maps', () => page.evaluate('KZ.controller.state.maps.length > 0'));
  await page.evaluate(`(() => {
    globalThis.map = KZ.controller.state.maps.find(({ items }) => items.length === 200);
    KZ.publish('attachItemPanel', 0, map);
  })()`);
  await page.locator('.mapItem').nth(199).waitFor({ state: 'attached' });
}

/** Zooms and resizes a map in turns. */
async function measureMapSteps(page: Page, demo: DemoService): Promise<Figure[]> {
  const clock = await BusyClock.start(page);
  const size = await page.evaluate<number>(`(() => {
    KZ.publish('createMapDigitalPtz', 0, map);
    globalThis.room = document.querySelector('.VideoPanel').parentElement.parentElement;
    return room.clientWidth;
  })()`);
  demo.forgetRequests();
  const times: number[] = [];
  for (let step = 0; step < STEPS; step++) {
    const part = { x: 5 * step, y: 3 * step, width: 2000 - 15 * step, height: 1400 - 10 * step };
    const zoom = `KZ.publish('updateMapDigitalPtz', 0, map, ${JSON.stringify(part)})`;
    const resize = `room.style.maxWidth = '${size - 3 * step}px'`;
    times.push(await clock.time(step % 2 === 0 ? zoom : resize));
  }
  const requests = demo.requests();
  await page.evaluate(`room.style.maxWidth = ''; KZ.publish('destroyMapDigitalPtz', 0, map)`);
  const slowest = times.toSorted((one, other) => one - other)[Math.ceil(0.95 * times.length) - 1];
  return [
    count(`requests for ${STEPS} zoom steps and resizes of a map`, countUntimely(requests), 0),
    {
      name: `95 of ${STEPS} zoom steps and resizes of a map of 200 items keep the page busy for less`,
      value: slowest ?? Number.NaN,
      limit: 16.7,
      unit: 'ms',
    },
  ];
}

/** Those for the map's picture, and those for its status that come too soon after the last one. */
function countUntimely(requests: readonly LoggedRequest[]): number {
  const last = new Map<string, number>();
  return requests.filter(({ path, query, time }) => {
    if (path !== urls.status) return path === urls.map;
    const question = JSON.stringify(query);
    const before = last.get(question) ?? 0;
    last.set(question, time);
    return time - before < STATUS_PERIOD / 2;
  }).length;
}

async function measureMotion(page: Page, demo: DemoService): Promise<Figure> {
  const [recorder, moving] = [20, 5];
  for (let camera = 1; camera <= PANELS; camera++) demo.setCameraStatus(recorder, camera, { motion: false });
  await page.locator('.mapItem.active').first().waitFor({ state: 'detached' });
  await sleep(STATUS_PERIOD);
  await page.evaluate(`globalThis.listChanged = watchChanged('.mapItem')`);
  demo.setCameraStatus(recorder, moving, { motion: true });
  await page.locator('.mapItem.active').first().waitFor();
  await sleep(STATUS_PERIOD);
  const others = await page.evaluate<number>(`listChanged().filter(({ id }) => id !== '${moving}').length`);
  return count('other items of a map that the motion of one camera changes', others, 0);
}
