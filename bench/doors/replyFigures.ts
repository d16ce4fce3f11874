import { setTimeout as sleep } from 'node:timers/promises';
import { sumBy } from 'es-toolkit';
import { factory } from '../../demo/site/factory';
import { securityIntegrationsSensorState as states } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import { type Visit, WRITING_TIME } from '../lists/Visit';
import { watchMainThread } from '../lists/watchMainThread';
import { FACTORY, openBar, visitFactories } from './visitFactories';

/** The device whose doors come first in the list. */
const HALL = 1;

/** Some of its sensors that the list of doors has on the screen, some that it hasn't, and some that the bar shows. */
const SHOWN = ['Hall 1 Door 1', 'Hall 1 Door 10', 'Hall 1 Door 11'];
const HIDDEN = ['Hall 1 Door 7', 'Hall 1 Door 8', 'Hall 1 Door 9'];
const ON_BAR = ['Hall 1 Door 1 Lock', 'Hall 1 Door 2 Lock', 'Hall 1 Door 3 Lock'];

/** A button stands in a frame of its own. */
const BAR_ITEM = 'span:has(> button)';

const REPLIES = 100;

type Drawn = { components: number; rows: number; places: number[] };

/** What the answers of a device draw, store and cost where its sensors are on the screen. */
export const measureReplies = (pages: string): Promise<Figure[]> =>
  visitFactories(pages, async (visit) => {
    const { page } = visit;
    await openBar(visit);
    begin();
    await sleep(WRITING_TIME);
    const onBar = await drawReply(visit, ON_BAR, states.unlocked, BAR_ITEM);
    await page.getByRole('button', { name: 'Back', exact: true }).click();

    await visit.open('Doors');
    await sleep(WRITING_TIME);
    const documents = await page.evaluate<number>('countDocuments()');
    const none = await drawReply(visit, []);
    await sleep(WRITING_TIME);
    const newDocuments = (await page.evaluate<number>('countDocuments()')) - documents;
    const inList = await drawReply(visit, SHOWN);
    const hidden = await drawReply(visit, HIDDEN);
    return [
      {
        name: 'components drawn and documents made by a reply that changes none of 2,000 sensors',
        value: none.components + newDocuments,
        limit: 0,
        unit: '',
        beside: `${none.components} and ${newDocuments}`,
      },
      drawnFigure('the rows of 3 doors', inList),
      drawnFigure('the 3 items of a bar', onBar),
      {
        name: 'rows drawn when only doors off the screen have changed',
        value: hidden.rows,
        limit: 0,
        unit: '',
      },
      await timeReplies(visit),
    ];
  });

/** @param row is drawn as a whole, as far as this figure is concerned */
async function drawReply(
  visit: Visit,
  changed: readonly string[],
  state?: number,
  row?: string,
): Promise<Drawn> {
  const { page } = visit;
  await page.evaluate((selector) => noteDrawn(selector), row);
  report(visit, changed, state);
  await fetchSensors(visit);
  return page.evaluate<Drawn>('takeDrawn()');
}

declare function noteDrawn(selector?: string): void;

const drawnFigure = (what: string, { rows, places }: Drawn): Figure => ({
  name: `places drawn more or fewer than ${what} that have changed`,
  value: Math.abs(rows - 3) + places.length - rows,
  limit: 0,
  unit: '',
  beside: `${rows}, and ${places.length - rows} around them`,
});

async function timeReplies(visit: Visit): Promise<Figure> {
  const times: number[] = [];
  for (let reply = 0; reply < REPLIES; reply++) {
    report(visit, SHOWN, reply % 2 === 0 ? states.doorForcedOpen : states.doorOpen);
    const { tasks } = await watchMainThread(visit.devTools, () => fetchSensors(visit));
    times.push(sumBy(tasks, ({ time }) => time));
  }
  return {
    name: `main-thread time of a reply that changes 3 rows, the middle one of ${REPLIES}`,
    value: medianOf(times),
    limit: 16,
    unit: 'ms',
    beside: `the longest ${Math.max(...times).toFixed(1)} ms`,
  };
}

const fetchSensors = ({ page }: Visit) => page.evaluate<void>(`fetchSensors(${FACTORY}, ${HALL})`);

/** Changes what the next reply tells of some sensors. */
function report(
  { installation: { demo } }: Visit,
  names: readonly string[],
  state: number = states.doorOpen,
): void {
  const sensors = factory().securityDevices.flatMap((device) => device.sensors);
  for (const { sensorId } of sensors.filter(({ name }) => names.includes(name))) {
    demo.setSensor(FACTORY, HALL, sensorId, { status: [state] });
  }
}
