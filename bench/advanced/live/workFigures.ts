/*
 * Counts the requests, changed elements and slow steps that small actions cause in a client with
 * much to show. One site with many large recorders serves for filling the panels; a second one
 * with a test room serves for a map, which is first zoomed and resized and then sees one camera
 * move. Requests are read from the demo service's log, which is emptied before a measured part,
 * and changed elements from a watcher in the page. The map has to be shown first, since the later
 * steps use the globals and the panel that this sets up.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { DemoService } from '../../../demo/DemoService';
import type { LoggedRequest } from '../../../demo/steering';
import { waitFor } from '../../../test/node/engines/waitFor';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type Figure, medianOf } from '../../Figure';
import { readProbe } from '../../start/Installation';
import { ClientSite, publish } from '../ClientSite';
import { BusyClock } from './BusyClock';

/** Each lists more than a hundred cameras. */
const CAMPUSES = 13;

const PANELS = 16;
/**
 * Half of them are zooms and half are resizes, with a fifth as many bare canvases for comparison.
 * Above 134, the zoomed part would get a width below zero.
 */
const STEPS = 100;

/** Milliseconds between two pictures of a common screen. */
const FRAME_TIME = 16.7;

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
    // The two share the page and the map, so the motion is measured only after the steps have
    // finished and put the panel back.
    return [...(await measureMapSteps(page, site.demo)), await measureMotion(page, site.demo)];
  })),
];

async function openClient(site: ClientSite): Promise<Page> {
  const page = await site.context.newPage();
  // An init script reaches only documents that are loaded after it was added, so it comes before
  // the client is opened.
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
  // The watcher starts before the panels are filled, so that no change escapes it. The even panels
  // take cameras from the first system and the odd ones from the second, eight each: panel 5 gets
  // the camera at index 5 of the second.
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
  // Half a period is long enough for surplus questions to show up, and too short for the regular
  // repetition, which would count against the limit of one question for each recorder.
  await sleep(STATUS_PERIOD / 2);
  const changed = await page.evaluate<number>('listChanged().length');
  return [
    count(`status requests for ${PANELS} cameras of two recorders`, findQuestions().length, 2),
    count(`rows, of ${await rows.count()}, that are changed by filling ${PANELS} panels`, changed, PANELS),
  ];
}

async function showMap(page: Page): Promise<void> {
  await waitFor('the maps', () => page.evaluate('KZ.controller.state.maps.length > 0'));
  // The map is kept as a global of the page, where the later scripts find it by name.
  await page.evaluate(`(() => {
    globalThis.map = KZ.controller.state.maps.find(({ items }) => items.length === 200);
    KZ.publish('attachItemPanel', 0, map);
  })()`);
  // Counted from zero, so this is the last of the 200 items.
  await page.locator('.mapItem').nth(199).waitFor({ state: 'attached' });
}

async function measureMapSteps(page: Page, demo: DemoService): Promise<Figure[]> {
  const clock = await BusyClock.start(page);
  const { width, height } = await page.evaluate<{ width: number; height: number }>(`(() => {
    KZ.publish('createMapDigitalPtz', 0, map);
    const panels = document.querySelector('.VideoPanel').parentElement;
    globalThis.room = panels.parentElement;
    return { width: panels.clientWidth, height: panels.clientHeight };
  })()`);
  // A new size gives a canvas new memory, which costs much or little by the machine alone.
  await page.evaluate("globalThis.bare = document.body.appendChild(document.createElement('canvas'))");
  const bareTimes: number[] = [];
  // Each step is one pixel narrower than the last, so that every canvas has a new size.
  for (let step = 0; step < STEPS / 5; step++) {
    const resize = `Object.assign(bare, { width: ${width - step}, height: ${height} })`;
    bareTimes.push(await clock.time(`${resize}.getContext('2d', { alpha: false }).fillRect(0, 0, 1, 1)`));
  }
  await page.evaluate('bare.remove()');
  const bareTime = medianOf(bareTimes);

  demo.forgetRequests();
  const zooms: number[] = [];
  const resizes: number[] = [];
  for (let step = 0; step < STEPS / 2; step++) {
    // Each part lies within the one before: from 2000 by 1400 at the corner down to 530 by 420 at
    // 490, 294 in the last of the 50 steps.
    const part = { x: 10 * step, y: 6 * step, width: 2000 - 30 * step, height: 1400 - 20 * step };
    zooms.push(await clock.time(`KZ.publish('updateMapDigitalPtz', 0, map, ${JSON.stringify(part)})`));
  }
  for (let step = 0; step < STEPS / 2; step++) {
    // Without the median time of the bare canvas, only the client's share is left. It may fall
    // below zero, which merely counts as fast.
    resizes.push((await clock.time(`room.style.maxWidth = '${width - 6 * step}px'`)) - bareTime);
  }
  // Counted before the panel is put back, so that requests caused by this stay out.
  const requests = countUntimely(demo.requests());
  await page.evaluate("room.style.maxWidth = ''; KZ.publish('destroyMapDigitalPtz', 0, map)");
  const slow = [...zooms, ...resizes].filter((time) => time >= FRAME_TIME).length;
  return [
    count(`requests for ${STEPS} zoom steps and resizes of a map of 200 items`, requests, 0),
    {
      ...count(`of these steps, those that keep the page busy for ${FRAME_TIME} ms`, slow, STEPS / 20),
      beside: `zoom ${medianOf(zooms).toFixed(1)} ms, resize ${medianOf(resizes).toFixed(1)} ms above the ${bareTime.toFixed(1)} ms of a bare canvas`,
    },
  ];
}

/** Those for the map's picture, and those for its status that come too soon after the last one. */
function countUntimely(requests: readonly LoggedRequest[]): number {
  // Holds the time of the latest request for each status query, whether or not that one was
  // counted. The same query at 10000, 12000 and 16000 counts once: 2000 is less than half a
  // period, 4000 is not.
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
  // Changes that still follow from switching the motion off have a whole period to arrive before
  // the watcher starts.
  await sleep(STATUS_PERIOD);
  await page.evaluate(`globalThis.listChanged = watchChanged('.mapItem')`);
  demo.setCameraStatus(recorder, moving, { motion: true });
  await page.locator('.mapItem.active').first().waitFor();
  // One more period, so that a later status answer that redraws other items is noticed too.
  await sleep(STATUS_PERIOD);
  const others = await page.evaluate<number>(`listChanged().filter(({ id }) => id !== '${moving}').length`);
  return count('other items of a map that the motion of one camera changes', others, 0);
}
