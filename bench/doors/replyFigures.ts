import { setTimeout as sleep } from 'node:timers/promises';
import { sumBy } from 'es-toolkit';
import { factory } from '../../demo/site/factory';
import { securityIntegrationsSensorState as states } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { type Figure, medianOf } from '../Figure';
import { type Visit, WRITING_TIME } from '../lists/Visit';
import { watchMainThread } from '../lists/watchMainThread';
import { visitFactories } from './visitFactories';

const RECORDER = factory().id;

/** The device whose doors come first in the list, and some of them that are on the screen and off it. */
const HALL = 1;
const SHOWN = ['Hall 1 Door 1', 'Hall 1 Door 10', 'Hall 1 Door 11'];
const HIDDEN = ['Hall 1 Door 7', 'Hall 1 Door 8', 'Hall 1 Door 9'];

const REPLIES = 100;

type Drawn = { components: number; rows: number; places: number[] };

/** What the answers of a device draw, store and cost while the list of doors is on the screen. */
export const measureReplies = (pages: string): Promise<Figure[]> =>
  visitFactories(pages, async (visit) => {
    const { page, devTools } = visit;
    await visit.open('Doors');
    await sleep(WRITING_TIME);
    const fetch = () => page.evaluate(`fetchSensors(${RECORDER}, ${HALL})`);
    const drawBy = async (doors: readonly string[], isOpen: boolean) => {
      await page.evaluate('noteDrawn()');
      turn(visit, doors, isOpen);
      await fetch();
      return page.evaluate<Drawn>('takeDrawn()');
    };

    const documents = await page.evaluate<number>('countDocuments()');
    const none = await drawBy([], false);
    await sleep(WRITING_TIME);
    const newDocuments = (await page.evaluate<number>('countDocuments()')) - documents;
    const three = await drawBy(SHOWN, true);
    const hidden = await drawBy(HIDDEN, true);

    const times: number[] = [];
    for (let reply = 0; reply < REPLIES; reply++) {
      turn(visit, SHOWN, reply % 2 === 1);
      const { tasks } = await watchMainThread(devTools, async () => void (await fetch()));
      times.push(sumBy(tasks, ({ time }) => time));
    }
    return [
      {
        name: 'components drawn and documents made by a reply that changes none of 2,000 sensors',
        value: none.components + newDocuments,
        limit: 0,
        unit: '',
        beside: `${none.components} and ${newDocuments}`,
      },
      {
        name: 'places drawn more or fewer than the rows of 3 doors that have changed',
        value: Math.abs(three.places.length - SHOWN.length) + Math.abs(three.rows - SHOWN.length),
        limit: 0,
        unit: '',
        beside: `${three.rows} rows, ${three.places.length} places`,
      },
      {
        name: 'rows drawn when only doors off the screen have changed',
        value: hidden.rows,
        limit: 0,
        unit: '',
      },
      {
        name: `main-thread time of a reply, the middle one of ${REPLIES}`,
        value: medianOf(times),
        limit: 16,
        unit: 'ms',
        beside: `the longest ${Math.max(...times).toFixed(1)} ms`,
      },
    ];
  });

/** Opens or closes doors, of which the next reply tells. */
function turn({ installation: { demo } }: Visit, doors: readonly string[], isOpen: boolean): void {
  const sensors = factory().securityDevices.flatMap((device) => device.sensors);
  for (const { sensorId } of sensors.filter(({ name }) => doors.includes(name))) {
    demo.setSensor(RECORDER, HALL, sensorId, { status: isOpen ? [states.doorOpen] : [] });
  }
}
