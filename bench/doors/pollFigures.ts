import { setTimeout as sleep } from 'node:timers/promises';
import { groupBy, union } from 'es-toolkit';
import type { Page } from 'playwright';
import { factory } from '../../demo/site/factory';
import type { LoggedRequest } from '../../demo/steering';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { type Figure, mostWithinASecond } from '../Figure';
import { ROWS, SPEED, type Visit } from '../lists/Visit';
import { isNoKeepAlive, openBar, visitFactories } from './visitFactories';
import { measureVisits } from './visitFigures';

/** Milliseconds from one poll to the next. */
const INTERVAL = 5000;
const INTERVALS = 3;

/** Milliseconds after which a screen has asked for all that is new on it. */
const SETTLING_TIME = 1500;

/** Screens a second. */
const FLING = 40;

/** What is asked for while the screen shows doors, alarms and triggers, and what of that is left behind. */
export const measurePolls = (pages: string): Promise<Figure[]> =>
  visitFactories(pages, async (visit) => [
    await measureScreens(visit),
    await measureFling(visit),
    await measureVisits(visit),
  ]);

async function measureScreens(visit: Visit): Promise<Figure> {
  const { page } = visit;
  const wrong: string[] = [];
  const look = async (
    screen: string,
    devices: readonly string[],
    isCounted: (request: LoggedRequest) => boolean,
  ) => wrong.push(...(await findWrong(visit, devices, isCounted)).map((request) => `${screen}: ${request}`));

  await openBar(visit);
  await look('bar', ['Factory - Hall 1'], isAboutDoors);
  await page.getByRole('button', { name: 'Back', exact: true }).click();

  await visit.open('Doors');
  await look('doors of one device', await listDevices(page), isAboutDoors);
  await visit.scroll(1.5, SPEED);
  await look('doors of two devices', await listDevices(page), isAboutDoors);
  await visit.scroll(-1.5, SPEED);

  await page.getByRole('button', { name: 'Hall 1 Door 19', exact: true }).click(); // no camera sees it
  await look('door', ['Factory - Hall 1'], isNoKeepAlive);
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'About', exact: true }).click();
  await look('page without doors', [], isNoKeepAlive);
  return {
    name: 'lists of sensors and devices that came more or less often than once for each interval',
    value: wrong.length,
    limit: 0,
    unit: '',
    beside: wrong.join(', '),
  };
}

const isAboutDoors = ({ path }: LoggedRequest): boolean =>
  path === urls.securityIntegrationsDeviceSensors || path === urls.securityIntegrationDevices;

/** The devices of all doors that are drawn, as their rows name them. */
async function listDevices(page: Page): Promise<string[]> {
  await sleep(SETTLING_TIME);
  const rows = await page.locator(ROWS).allInnerTexts();
  return rows.map((row) => /Factory.*/.exec(row)?.[0] ?? '');
}

/** Each of these devices is due in each interval, and so is the list of its recorder's devices; nothing else is. */
async function findWrong(
  { installation: { demo } }: Visit,
  devices: readonly string[],
  isCounted: (request: LoggedRequest) => boolean,
): Promise<string[]> {
  await sleep(SETTLING_TIME);
  demo.forgetRequests();
  await sleep((INTERVALS + 0.5) * INTERVAL);
  const asked = groupBy(demo.requests().filter(isCounted), nameList);
  const due = union(
    devices,
    devices.map((device) => device.replace(/ - .*/, '')),
  );
  return union(due, Object.keys(asked)).filter((list) => {
    const times = asked[list]?.map(({ time }) => time) ?? [];
    const isRegular = times.slice(1).every((time, index) => {
      const distance = time - (times[index] ?? 0);
      return Math.abs(distance - INTERVAL) < INTERVAL / 4;
    });
    return !due.includes(list) || times.length < INTERVALS || !isRegular;
  });
}

const deviceNames = new Map(factory().securityDevices.map(({ id, name }) => [`${id}`, name]));

/** What a request asks for: "Factory 2 - Hall 3", or "Factory 2" for the devices of a recorder. */
function nameList(request: LoggedRequest): string {
  const { s, device = '' } = Object.fromEntries([...request.query, ...request.form]);
  if (!isAboutDoors(request)) return request.path;
  const earlier = (Number(s) - factory().id) / 100;
  const recorder = earlier === 0 ? 'Factory' : `Factory ${earlier + 1}`;
  return device ? `${recorder} - ${deviceNames.get(device)}` : recorder;
}

async function measureFling(visit: Visit): Promise<Figure> {
  const { page } = visit;
  await visit.open('Doors');
  const list = `document.querySelector('${ROWS}').parentElement`;
  const screens = await page.evaluate<number>(`${list}.offsetHeight / innerHeight`);
  await sleep(SETTLING_TIME);
  await page.evaluate('performance.clearResourceTimings()');
  for (const way of [screens, -screens, screens, -screens]) await visit.scroll(way, FLING);
  await sleep(SETTLING_TIME);
  const asked = await page.evaluate(listSent, [
    urls.securityIntegrationsDeviceSensors,
    urls.securityIntegrationDevices,
  ]);
  const most = Object.values(groupBy(asked, ({ address }) => address)).map((requests) =>
    mostWithinASecond(requests.map(({ time }) => time)),
  );
  return {
    name: 'most requests within a second for one list while the doors are flung from end to end',
    value: Math.max(...most),
    limit: 1,
    unit: '',
    beside: `${most.length} lists`,
  };
}

/** When the page has asked for these paths, to ten milliseconds. They may arrive closer together than they were sent. */
const listSent = (paths: readonly string[]) =>
  performance
    .getEntriesByType('resource')
    .filter(({ name }) => paths.some((path) => name.includes(path)))
    .map(({ name, startTime }) => ({ address: name, time: 10 * Math.round(startTime / 10) }));
