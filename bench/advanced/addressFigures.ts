import { isEqual, range } from 'es-toolkit';
import type { Page } from 'playwright';
import { diceFor } from '../../demo/pictures/dice';
import { createDamagedAddress, createLiveScreen, type Named } from '../../test/addresses';
import { waitFor } from '../../test/node/engines/waitFor';
import { readAddress } from '../../www/scripts/advanced/address/readAddress';
import type { LiveScreen } from '../../www/scripts/advanced/address/Screen';
import { writeAddress } from '../../www/scripts/advanced/address/writeAddress';
import type { Figure } from '../Figure';
import { ClientSite, type KnownSystem, publish } from './ClientSite';

/** `ADDRESSES=20` is a short run. With the `SEED` that an earlier run has printed, the addresses are the same. */
const ADDRESSES = Number(process.env.ADDRESSES ?? 300);
const SEED = process.env.SEED ?? `${Date.now() % 100_000}`;

/** Users who open addresses side by side. */
const USERS = 4;

const PANELS = 16;

/** Opens addresses of all kinds, and counts those that don't lead where they should. */
export async function measureAddresses(folder: string): Promise<Figure[]> {
  console.log(`${ADDRESSES} addresses with SEED=${SEED}`);
  return ClientSite.use(folder, { recorders: ['depot'] }, async (site) => {
    site.demo.pauseStreams(); // pictures would only slow everything down
    const page = await site.context.newPage();
    const [system] = await site.connectAll(page);
    if (!system) throw new Error('There is no system.');
    const named = { systemId: system.id, cameraIds: system.cameras.map(({ id }) => Number(id)) };
    const figure = (name: string, value: number, limit = 0): Figure => ({ name, value, limit, unit: '' });
    const filling = await countWrites(page, named);
    return [
      figure(
        `screens, of ${ADDRESSES}, that did not come back from their address`,
        await countFailures(site, (user, number) => openScreen(user, site.address, system, named, number)),
      ),
      figure(
        `damaged addresses, of ${ADDRESSES}, that gave an error or a page that can't be used`,
        await countFailures(site, (user, number) => openDamaged(user, site.address, named, number)),
      ),
      figure(`times that the address is written while ${PANELS} panels are filled`, filling.writes, 1),
      figure('entries that this adds to the history', filling.entries),
    ];
  });
}

/** Several users, each of whom has connected the system before, share the numbers. An attempt fails when it throws, or when its page has thrown. */
async function countFailures(
  site: ClientSite,
  attempt: (page: Page, number: number) => Promise<void>,
): Promise<number> {
  const numbers = range(ADDRESSES).values();
  let failures = 0;
  const work = async () => {
    const context = await site.openContext();
    await site.connectAll(await context.newPage());
    for (const number of numbers) {
      const page = await context.newPage();
      const errors: unknown[] = [];
      page.on('pageerror', (error) => errors.push(error));
      await attempt(page, number).catch((error) => errors.push(error));
      await page.close();
      if (errors.length === 0) continue;
      failures += 1;
      // Errors quote the address, which may have a million characters.
      console.log(`Address ${number} of ${SEED}:`, ...errors.map((error) => `${error}`.slice(0, 300)));
    }
    await context.close();
  };
  await Promise.all(range(USERS).map(work));
  return failures;
}

async function openScreen(
  page: Page,
  client: string,
  { cameras }: KnownSystem,
  named: Named,
  number: number,
): Promise<void> {
  const screen = createLiveScreen(named, diceFor(SEED, number));
  const address = writeAddress(screen);
  const names = range(screen.layout?.length ?? 0).map((panel) => {
    const item = screen.items.find((entry) => entry.panel === panel);
    return cameras.find(({ id }) => id === `${item?.itemId}`)?.name ?? '';
  });
  const panels = screen.zoomedPanel === undefined ? names : [names[screen.zoomedPanel]];
  await page.goto(`${client}#${address}`);
  const isBack = async () => {
    const seen = await page.evaluate<{ hash: string; panels: string[] }>(SEEN);
    return isEqual(seen.panels, panels) && isEqual(read(seen.hash), read(address));
  };
  await waitFor(`${panels} from #${address}`, isBack);
}

/** The cameras in the panels that are seen, and the address, which is written at the end of a task. */
const SEEN = `new Promise((resolve) => setTimeout(() => {
  const panels = [...document.querySelectorAll('.VideoPanel')].filter((panel) => panel.checkVisibility());
  const { items } = KZ.controller.state.currentPanelItems;
  resolve({
    hash: location.hash.slice(1),
    panels: panels.map(({ dataset }) => items[dataset.panelId]?.name ?? ''),
  });
}))`;

/** Ids may be numbers or texts, and mean the same. The client adds the serial numbers of the systems. */
function read(address: string): LiveScreen | undefined {
  const screen = readAddress(address);
  if (screen?.mode !== 'live') return undefined;
  return {
    ...screen,
    systems: undefined,
    items: screen.items.map((item) => ({ ...item, itemId: `${item.itemId}` })),
  };
}

async function openDamaged(page: Page, client: string, named: Named, number: number): Promise<void> {
  // Alerts may tell what could not be had, and want to be closed first, one after the other.
  const closeLast = () => page.keyboard.press('Escape');
  await page.addLocatorHandler(page.locator('dialog').last(), closeLast, { noWaitAfter: true });
  await page.goto(`${client}#${createDamagedAddress(named, SEED, number)}`);
  await page.locator('#ModeButtons [aria-pressed=true]').waitFor();
  await page.locator('#configuration').click();
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  await page.locator('.systemsTable tbody tr').first().waitFor();
}

/** Fills all panels of a layout in one go, as a view does. */
async function countWrites(page: Page, named: Named): Promise<{ writes: number; entries: number }> {
  await publish(page, 'modeChange', 'live');
  await page.locator(`#layout${PANELS}`).click();
  const read = () => readAddress(new URL(page.url()).hash.slice(1));
  const isLaidOut = () => {
    const screen = read();
    return screen?.mode === 'live' && screen.layout?.length === PANELS;
  };
  await waitFor('the layout in the address', isLaidOut);
  const entries = await page.evaluate<number>('history.length');
  await page.evaluate(`(() => {
    globalThis.writes = 0;
    for (const name of ['replaceState', 'pushState']) {
      const write = history[name].bind(history);
      history[name] = (...entry) => {
        writes += 1;
        write(...entry);
      };
    }
    const { cameras } = KZ.controller.state.serversInfo[0].instance;
    for (let panel = 0; panel < ${PANELS}; panel++) KZ.publish('attachItemPanel', panel, cameras[panel]);
  })()`);
  const isFilled = () => {
    const screen = read();
    return screen?.mode === 'live' && screen.items.length === Math.min(PANELS, named.cameraIds.length);
  };
  await waitFor('all panels in the address', isFilled);
  return {
    writes: await page.evaluate<number>('writes'),
    entries: (await page.evaluate<number>('history.length')) - entries,
  };
}
