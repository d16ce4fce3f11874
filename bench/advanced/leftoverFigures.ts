/*
 * Repeats four kinds of user action on one page and reports what is still held afterwards. The
 * helpers look up positions, names or ids once and return an Act, which the Keeper runs for a
 * first round and again for the counted one. Both rounds share the page, so an Act has to end in
 * the state in which it began. Between measurements the page is switched before the next positions
 * are read.
 */
import type { Locator, Page } from 'playwright';
import type { Figure } from '../Figure';
import { readProbe } from '../start/Installation';
import { ClientSite, listSystems, OPERATOR, publish } from './ClientSite';
import { type Act, Keeper } from './Keeper';

/** `TIMES=50` is a short run. */
const TIMES = Number(process.env.TIMES ?? 1000);
/**
 * 1000 gives 200 rounds, 50 gives 10.
 */
const LOGINS = TIMES / 5;

/** In the layout into which cameras are dragged. */
const PANELS = 4;

/** What dialogs, menus, drags and log-ins leave behind when they are over. */
export const measureLeftovers = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['depot', 'northGate'] }, async (site) => {
    const page = await site.context.newPage();
    // An init script runs only in documents loaded after it is added, so it has to come before
    // connectAll, which navigates.
    await page.addInitScript(await readProbe('pendingTimers'));
    await site.connectAll(page);
    const keeper = new Keeper(site, page, await site.context.newCDPSession(page));

    const dialogs = await openAndClose(page.locator('#Logo'), page.getByRole('dialog'));
    const figures = [await keeper.measure('dialogs', TIMES, dialogs)];
    await page.locator('#configuration').click();
    const menus = await openAndClose(page.locator('.connectionStatus').first(), page.getByRole('menu'));
    figures.push(await keeper.measure('menus', TIMES, menus));
    await page.locator('#live').click();
    await page.locator(`#layout${PANELS}`).click();
    figures.push(await keeper.measure('drags', TIMES, await dragCameras(page)));
    figures.push(await keeper.measure('log-ins and log-outs', LOGINS, await logInAndOut(page)));
    return figures;
  });

/** Opens something by a click, and closes it with Escape. */
async function openAndClose(opener: Locator, opened: Locator): Promise<Act> {
  const page = opener.page();
  // Read once, so the opener must be on screen by now and stay in place through all rounds.
  const [x, y] = await centreOf(opener);
  return async (times) => {
    for (let time = 0; time < times; time++) {
      await page.mouse.click(x, y);
      await opened.waitFor();
      await page.keyboard.press('Escape');
    }
    // Closing is awaited only here, after the last round, so that nothing still open is counted.
    await opened.waitFor({ state: 'detached' });
  };
}

/** Drags cameras from the list into a panel, where each takes the place of the one before. */
async function dragCameras(page: Page): Promise<Act> {
  const rows = page.locator('.Camera');
  const sources = [await centreOf(rows.nth(0)), await centreOf(rows.nth(1))] as const;
  const target = await centreOf(page.locator('.VideoPanel').first());
  const name = await rows.nth(1).locator('span:not(.glyph)').innerText();
  const drag = async (from: Place) => {
    await page.mouse.move(...from);
    await page.mouse.down();
    await page.mouse.move(...target, { steps: 2 });
    await page.mouse.up();
  };
  return async (times) => {
    // Two drags a step: 20 times takes 10 steps, while an odd 5 makes 6 drags.
    for (let time = 0; time < times; time += sources.length) for (const source of sources) await drag(source);
    // The second camera is always dropped last, so its name on the panel shows that the final drop
    // has arrived before the panels are emptied.
    await page.getByRole('group', { name: `Panel 1, ${name}`, exact: true }).waitFor();
    for (let index = 0; index < PANELS; index++) await publish(page, 'detachItemPanel', index); // video is never at rest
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
  // The whole loop runs inside the page. It subscribes before it publishes, so the answer can't be
  // missed, and unsubscribes at once, or the Keeper would count its own subscriptions as
  // leftovers. Each round ends logged in, as connectAll left it.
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
