import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import { ClientSite, publish } from '../advanced/ClientSite';
import type { Figure } from '../Figure';
import { createCampuses } from '../lists/Visit';
import { type Act, compareActs, type Watched } from './acts';
import { countAtRest } from './countAtRest';
import { CAMPUS, RECORDERS, STATE_PERIOD, TYPING_PACE } from './site';

/** The browser client of a site, once all its systems are loaded. */
type Desktop = { site: ClientSite; page: Page };

/** Milliseconds of a frame. */
const FRAME = 16.7;

/** A sign of life, and the cameras and the sound, which are on the screen and so asked for every 70 seconds. */
const DUE = 3;

/** Finds what is used by its id or class alone: any other way makes the page look at thousands of rows. */
const find = (page: Page, selector: string) => page.locator(`css:light=${selector}`).first();

const press = (name: string, selector: string): Act<Desktop> => ({
  kind: 'press',
  name,
  act: ({ page }) => find(page, selector).click(),
});

const acts: readonly Act<Desktop>[] = [
  press('"Views"', '#sideBar4'),
  press('"Cameras"', '#sideBar1'),
  press('the order of the cameras', '#leftNavBanner'),
  { kind: 'press', name: 'a camera', act: ({ page }) => find(page, '.Camera').dblclick() },
  {
    kind: 'change',
    name: 'a camera of another name',
    async act({ site, page }) {
      site.demo.changeItem(CAMPUS, 'cameras', 'Library Roof', { name: 'Atrium' });
      await find(page, '#sideBar4').click();
      await find(page, '#sideBar1').click(); // which asks for all of them
      await sleep(STATE_PERIOD);
    },
  },
  {
    kind: 'change',
    name: 'a system that comes back',
    async act({ page }) {
      await publish(page, 'logoutServer', `${CAMPUS}`);
      await publish(page, 'loadServer', `${CAMPUS}`);
      await sleep(STATE_PERIOD);
    },
  },
  press('"Soft Triggers"', '#softTriggers'),
  {
    kind: 'filter',
    name: '"Soft Triggers"',
    async act({ page }) {
      await find(page, '#filterText').click();
      await page.keyboard.type('barrier', { delay: TYPING_PACE });
      await find(page, '#filterText').fill('');
    },
  },
  {
    kind: 'change',
    name: 'soft triggers that others switch',
    async act({ site }) {
      for (const trigger of [2, 3, 4]) site.demo.setTrigger(CAMPUS, trigger, true);
      await sleep(STATE_PERIOD);
    },
  },
  { kind: 'press', name: 'Escape', act: ({ page }) => page.keyboard.press('Escape') },
  press('"Configuration"', '#configuration'),
  press('"Live"', '#live'),
];

/** What the lists of the large site cost in the browser client. */
export async function measureDesktop(folder: string): Promise<Figure[]> {
  return ClientSite.use(folder, { recorders: createCampuses(1) }, (one) =>
    ClientSite.use(folder, { recorders: createCampuses(RECORDERS) }, async (many) => {
      const sites = { small: await open(one), large: await open(many) };
      const figures = await compareActs('desktop', FRAME, acts, sites);
      return [
        ...figures,
        await countAtRest('desktop', DUE, { small: one.demo, large: many.demo }, RECORDERS),
      ];
    }),
  );
}

async function open(site: ClientSite): Promise<Watched<Desktop>> {
  const page = await site.context.newPage();
  await site.connectAll(page);
  await publish(page, 'modeChange', 'live');
  await sleep(STATE_PERIOD);
  return { client: { site, page }, devTools: await site.context.newCDPSession(page) };
}
