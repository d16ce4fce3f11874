import type { CDPSession, Locator, Page } from 'playwright';
import { waitFor } from '../../test/node/engines/waitFor';
import { countHeldIn } from '../countHeld';
import type { Figure } from '../Figure';
import { readProbe } from '../start/Installation';
import { ClientSite, listSystems, OPERATOR } from './ClientSite';

/** `TIMES=50` is a short run. */
const TIMES = Number(process.env.TIMES ?? 1000);
const LOGINS = TIMES / 5;

/** Milliseconds in which all that is ending has ended: a list is asked for once a second, changes every three. */
const PATIENCE = 20_000;

/** What dialogs, menus, drags and log-ins leave behind when they are over. */
export const measureLeftovers = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['depot', 'northGate'] }, async (site) => {
    const page = await site.context.newPage();
    await page.addInitScript(await readProbe('pendingTimers'));
    await site.connectAll(page);
    const keeper = new Keeper(site, page, await site.context.newCDPSession(page));

    const dialogs = await openAndClose(page.locator('#Logo'), page.getByRole('dialog'));
    const figures = [await keeper.measure('dialogs', TIMES, dialogs)];
    await page.locator('#configuration').click();
    const menus = await openAndClose(page.locator('.connectionStatus').first(), page.getByRole('menu'));
    figures.push(await keeper.measure('menus', TIMES, menus));
    await page.locator('#live').click();
    await page.locator('#layout4').click();
    figures.push(await keeper.measure('drags', TIMES, await dragCameras(page)));
    figures.push(await keeper.measure('log-ins and log-outs', LOGINS, await logInAndOut(page)));
    return figures;
  });

/** Does something so many times, and ends as it has begun. */
type Act = (times: number) => Promise<void>;

/** Counts what the page holds, and what the web service holds for it. */
class Keeper {
  constructor(
    private readonly site: ClientSite,
    private readonly page: Page,
    private readonly devTools: CDPSession,
  ) {}

  async measure(what: string, times: number, act: Act): Promise<Figure> {
    await act(20); // what is made once and kept is no leftover
    const before = await this.#countAtRest();
    await act(times);
    const grow = async () => {
      const after = await this.#count();
      return Object.entries(after).map(([name, count]) => ({ name, count: count - (before[name] ?? 0) }));
    };
    const isClean = async () => (await grow()).every(({ count }) => count <= 0);
    await waitFor('nothing', isClean, PATIENCE).catch(() => {});
    const growth = await grow();
    return {
      name: `elements, listeners, timers, subscriptions and sessions left by ${times} ${what}`,
      value: Math.max(0, ...growth.map(({ count }) => count)),
      limit: 0,
      unit: '',
      beside: growth.map(({ name, count }) => `${name} ${count}`).join(', '),
    };
  }

  /** Twice the same. */
  async #countAtRest(): Promise<Record<string, number>> {
    let last = '';
    return waitFor('a page at rest', async () => {
      const counts = await this.#count();
      const isSame = JSON.stringify(counts) === last;
      last = JSON.stringify(counts);
      return isSame ? counts : undefined;
    });
  }

  async #count(): Promise<Record<string, number>> {
    return {
      ...(await countHeldIn(this.devTools, this.page)),
      messages: await this.#countIn('Map', COUNT_MESSAGES),
      changes: await this.#countIn('Set', COUNT_CHANGES),
      sessions: this.site.demo.openLogins().recorder,
    };
  }

  /** Looks through all objects of a kind that there are, since the built page shows nobody its own. */
  async #countIn(kind: 'Map' | 'Set', functionDeclaration: string): Promise<number> {
    const { devTools } = this;
    const objectGroup = 'looked through';
    const prototype = await devTools.send('Runtime.evaluate', {
      expression: `${kind}.prototype`,
      objectGroup,
    });
    const { objects } = await devTools.send('Runtime.queryObjects', {
      prototypeObjectId: prototype.result.objectId ?? '',
      objectGroup,
    });
    const { result } = await devTools.send('Runtime.callFunctionOn', {
      objectId: objects.objectId,
      returnByValue: true,
      functionDeclaration,
    });
    await devTools.send('Runtime.releaseObjectGroup', { objectGroup });
    return result.value;
  }
}

/** The subscriptions of the message bus, which has a list for each message. */
const COUNT_MESSAGES = `function () {
  const lists = this.find((map) => Array.isArray(map.get('modeChange')));
  return [...lists.values()].reduce((sum, { length }) => sum + length, 0);
}`;

/** The subscriptions to changes of a system, for which the web service is asked again and again. */
const COUNT_CHANGES = `function () {
  return this.flatMap((set) => [...set]).filter((entry) => entry?.subscription && entry.topic).length;
}`;

/** Opens something by a click, and closes it with Escape. */
async function openAndClose(opener: Locator, opened: Locator): Promise<Act> {
  const page = opener.page();
  const [x, y] = await centreOf(opener);
  return async (times) => {
    for (let time = 0; time < times; time++) {
      await page.mouse.click(x, y);
      await opened.waitFor();
      await page.keyboard.press('Escape');
    }
    await opened.waitFor({ state: 'detached' });
  };
}

/** Drags cameras from the list into a panel, where each takes the place of the one before. */
async function dragCameras(page: Page): Promise<Act> {
  const rows = page.locator('.Camera');
  const sources = [await centreOf(rows.nth(0)), await centreOf(rows.nth(1))] as const;
  const panel = page.locator('.VideoPanel').first();
  const target = await centreOf(panel);
  const name = await rows.nth(1).locator('span:not(.glyph)').innerText();
  const drag = async (from: Place) => {
    await page.mouse.move(...from);
    await page.mouse.down();
    await page.mouse.move(...target, { steps: 2 });
    await page.mouse.up();
  };
  return async (times) => {
    for (let time = 0; time < times; time += sources.length) for (const source of sources) await drag(source);
    await panel.getByText(name, { exact: true }).waitFor();
  };
}

type Place = readonly [x: number, y: number];

async function centreOf(element: Locator): Promise<Place> {
  const { x, y, width, height } = (await element.boundingBox()) ?? NOWHERE;
  return [x + width / 2, y + height / 2];
}

const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };

async function logInAndOut(page: Page): Promise<Act> {
  const { id } = (await listSystems(page)).find(({ needsLogin }) => needsLogin) ?? {};
  const login = JSON.stringify([id, ...Object.values(OPERATOR)]);
  return (times) =>
    page.evaluate(`(async () => {
      for (let time = 0; time < ${times}; time++) {
        KZ.publish('logoutServer', '${id}');
        await new Promise((resolve) => {
          const subscription = KZ.subscribe('serverLoaded', () => {
            KZ.unsubscribe(subscription);
            resolve();
          });
          KZ.publish('loginWithCredentials', ...${login});
        });
      }
    })()`);
}
