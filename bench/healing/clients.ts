import type { Page } from 'playwright';
import type { DemoService } from '../../demo/DemoService';
import { cameraIds } from '../../demo/site/depot/cameras';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { serverKeyOf, storeSite } from '../storeSite';

export const DEPOT = 2;
/** Wants a log-in, for which the web service knows the password. */
export const OLD_MILL = 3;
const MILL_RACE = 257;

type Go = (page: Page) => Promise<unknown>;

/** One of the two clients, as its user has it who has been there before. */
export type Client = {
  /** Small, so that many can run side by side. */
  viewport: { width: number; height: number };
  /** A script that runs before the page's own. */
  store(demo: DemoService): string;
  address(demo: DemoService, application: string): string;
  /** Leaves it as a start finds it from then on. So many recorders answer. */
  arrange(page: Page, answering: number): Promise<unknown>;
  /** Every page that shows something of the web service, and the way there from any other. A start ends on the first. */
  pages: Readonly<Record<string, Go>>;
};

/** For a machine that does much else. */
const PATIENCE = { timeout: 60_000 };

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** By the main menu. */
const openByMenu =
  (entry: string, heading = entry): Go =>
  async (page) => {
    const menu = page.getByRole('dialog', { name: 'Main menu' });
    if (!(await menu.isVisible())) await button(page, 'Menu').click(PATIENCE);
    await menu.getByText(entry, { exact: true }).click(PATIENCE);
    await page.getByRole('heading', { name: heading, exact: true }).waitFor(PATIENCE);
  };

const shown = [
  [DEPOT, cameraIds.mainGate],
  [DEPOT, cameraIds.corridor],
  [OLD_MILL, MILL_RACE],
] as const;

const mobile: Client = {
  viewport: { width: 320, height: 640 },
  store: ({ url }) => {
    const items = shown.map(([recorder, item], index) => ({
      index,
      serverKey: serverKeyOf(recorder),
      item,
      type: 1,
    }));
    return storeSite(url, { name: '2x2', size: 4, items });
  },
  address: (_, application) => application,
  arrange: async () => {},
  pages: {
    Live: openByMenu('Live'),
    Cameras: openByMenu('Cameras'),
    Search: openByMenu('Search'),
    Views: openByMenu('Views'),
    Tours: openByMenu('Tours'),
    Groups: openByMenu('Groups'),
    'Audio Devices': openByMenu('Audio Devices'),
    'Soft Triggers': openByMenu('Soft Triggers'),
    Doors: openByMenu('Doors'),
    Partitions: openByMenu('Partitions'),
    Events: openByMenu('Events', 'Profiles'),
    Servers: openByMenu('Manage Servers', 'Servers'),
  },
};

const openSection =
  (name: string): Go =>
  async (page) => {
    await page.locator('#live').click(PATIENCE);
    await button(page, name).click(PATIENCE);
  };

const openConfiguration =
  (...items: string[]): Go =>
  async (page) => {
    await page.locator('#configuration').click(PATIENCE);
    for (const name of items) await page.getByRole('treeitem', { name, exact: true }).click(PATIENCE);
  };

/** A start tells of recorders that hang, and its user closes that. */
const CLOSE_ALERT = `new MutationObserver(() => {
  const alert = document.querySelector('[role=alertdialog]');
  if (alert?.textContent.includes('Warehouse')) alert.querySelector('footer button').click();
}).observe(document, { childList: true, subtree: true, characterData: true });`;

const browser: Client = {
  viewport: { width: 900, height: 600 },
  store: () => CLOSE_ALERT,
  address: ({ url }) => url + pages.advanced,
  async arrange(page, answering) {
    await page.locator('#configuration').click();
    await button(page, 'Connect All').click();
    await page.getByText(new RegExp(`^${answering} of \\d+ connected$`)).waitFor();
    await page.locator('#live').click();
    await button(page, '4 panels').click();
    for (const [recorder, camera] of shown.toReversed())
      await page.locator(`[id="cam-${camera}_${recorder}"]`).dblclick();
  },
  pages: {
    Live: openSection('Cameras'),
    Groups: openSection('Groups'),
    Maps: openSection('Maps'),
    Views: openSection('Views'),
    Search: (page) => page.locator('#search').click(PATIENCE),
    Systems: openConfiguration('Systems'),
    System: openConfiguration('System'),
    'IP Cameras': openConfiguration('IP Cameras'),
    Users: openConfiguration('Users'),
  },
};

export const clients = { mobile, browser } satisfies Record<string, Client>;
export type ClientName = keyof typeof clients;
