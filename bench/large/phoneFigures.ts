import { setTimeout as sleep } from 'node:timers/promises';
import type { Figure } from '../Figure';
import { createCampuses, ROWS, TAP, Visit } from '../lists/Visit';
import { type Act, compareActs, type Watched } from './acts';
import { countAtRest } from './countAtRest';
import { CAMPUS, RECORDERS, STATE_PERIOD, storeProfile, TYPING_PACE } from './site';

/** A phone is so many times slower than a desktop. */
const SLOWDOWN = 4;

/**
 * A sign of life, and two looks at the event profiles. What has happened is asked of all recorders together, once a second, which
 * makes one more of sixty.
 */
const DUE = 4.5;

/** The pages with a list, and what is typed into its filter: some entries have it. */
const LISTS = {
  Cameras: 'stair',
  Views: 'canteen',
  'Soft Triggers': 'barrier',
  'Manage Servers': 'campus',
};

const visitList = ([list, word]: [name: string, word: string]): Act<Visit>[] => [
  { kind: 'press', name: `"${list}" in the menu`, act: (visit) => visit.open(list) },
  { kind: 'filter', name: list, act: (visit) => filter(visit, word) },
];

async function filter({ page }: Visit, word: string): Promise<void> {
  await page.getByLabel('Filter', { exact: true }).click(TAP);
  await page.keyboard.type(word, { delay: TYPING_PACE });
  await page.getByRole('button', { name: 'Clear filter' }).click(TAP);
}

const acts: readonly Act<Visit>[] = [
  ...Object.entries(LISTS).flatMap(visitList),
  {
    kind: 'press',
    name: 'a recorder that is switched off',
    act: ({ page }) => page.locator(ROWS).first().getByRole('checkbox').click(TAP),
  },
  {
    kind: 'change',
    name: 'a recorder that comes back',
    async act({ page }) {
      const recorder = page.locator(ROWS).first();
      await recorder.getByRole('checkbox').click(TAP);
      await recorder.getByText('Connected', { exact: true }).waitFor();
      await sleep(STATE_PERIOD);
    },
  },
  {
    kind: 'change',
    name: 'a camera of another name',
    async act(visit) {
      const { page, installation } = visit;
      installation.demo.changeItem(CAMPUS, 'cameras', 'Library Entrance', { name: 'Atrium' });
      await visit.open('Cameras'); // which asks for all of them
      await page.getByText('Atrium', { exact: true }).first().waitFor();
    },
  },
  { kind: 'press', name: '"Soft Triggers" once more', act: (visit) => visit.open('Soft Triggers') },
  {
    kind: 'press',
    name: 'a soft trigger',
    async act({ page }) {
      await page.locator(ROWS).first().click(TAP);
      await sleep(STATE_PERIOD);
      await page.locator(ROWS).first().click(TAP); // or it would be kept on, by one request after the other
    },
  },
  {
    kind: 'change',
    name: 'soft triggers that others switch',
    async act({ installation }) {
      for (const trigger of [2, 3, 4]) installation.demo.setTrigger(CAMPUS, trigger, true);
      await sleep(STATE_PERIOD);
    },
  },
];

/** What the lists of the large site cost on a phone whose user has an event profile running. */
export const measurePhone = (application: string): Promise<Figure[]> =>
  Visit.use(createCampuses(1), (small) =>
    Visit.use(createCampuses(RECORDERS), async (large) => {
      const [one, many] = await Promise.all([small, large].map((visit) => start(visit, application)));
      if (!one || !many) throw new Error('There are two sites.');
      const figures = await compareActs('phone', 50, acts, { small: one, large: many });
      for (const { page } of [small, large]) {
        await page.getByRole('button', { name: 'Menu' }).click(TAP);
        await page.getByRole('button', { name: 'About', exact: true }).click(TAP);
      }
      const sites = { small: small.installation.demo, large: large.installation.demo };
      return [...figures, await countAtRest('phone', DUE, sites, RECORDERS)];
    }),
  );

async function start(visit: Visit, application: string): Promise<Watched<Visit>> {
  const { page, devTools, installation } = visit;
  installation.demo.setNaturalEvents(false);
  await page.addInitScript(storeProfile);
  await visit.start(application);
  await page.getByRole('button', { name: 'Menu' }).waitFor(); // the first search for an element takes the page a while
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  return { client: visit, devTools };
}
