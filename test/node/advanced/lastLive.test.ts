/*
 * Checks which wall of live video a page comes back to after links, steps in the history, reloads
 * and log-outs. Several tests start with arrangeOwn, which makes a wall the user's own, then do
 * something that might replace it and open one more tab without an address to compare. What the
 * panels show is read with "seen", and what the address says with "addressed". The tests often
 * wait for both, because the address may change later than the picture, and a step back or a new
 * tab before that would start from the wrong state.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { readAddress } from '../../../www/scripts/advanced/address/readAddress';
import { writeAddress, writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { panelItem } from '../../../www/scripts/advanced/core/addressCodes';
import { layouts } from '../../../www/scripts/advanced/core/layouts';
import { openClient } from './openClient';
import { seen } from './seen';
import { listIds, listLoaded, publish, reloadAsShown } from './systems';
import { waitLong } from './waitLong';

/**
 * The addresses below are built before any page is open, so this id is fixed here and not read
 * with listIds.
 */
const DEPOT = '2';
/**
 * In the same order as fourNames, since the names are compared panel by panel.
 */
const shownIds = [cameraIds.loadingDock, cameraIds.mainGate, cameraIds.reception, cameraIds.yard];
const fourCameras = `#${writeCameraAddress(DEPOT, shownIds.map(String))}`;
const fourNames = ['Loading Dock', 'Main Gate', 'Reception', 'Container Yard'];
/**
 * The garage is neither among the four cameras nor added by arrangeOwn, so its name tells that the
 * link is shown.
 */
const link = `#${writeCameraAddress(DEPOT, [String(cameraIds.garage), String(cameraIds.yard)])}`;

const addressed = async (page: Page) => readAddress(new URL(page.url()).hash.slice(1));

/**
 * Opens four cameras by their address and then changes one by hand, which makes the wall the
 * user's own. A new tab has to show the same wall before the test goes on, so that a later
 * difference comes from the steps of that test and not from here.
 */
async function arrangeOwn() {
  const client = await openClient({ recorders: ['depot'], address: fourCameras });
  const { page } = client;
  await expect.poll(() => seen(page)).toEqual(fourNames);
  await page.getByRole('treeitem', { name: 'Aisle 3', exact: true }).press('Enter');
  await expect.poll(() => seen(page)).toContain('Aisle 3');
  // Read only now, since nothing here assumes which panel Aisle 3 takes.
  const own = await seen(page);
  const next = await client.openTab();
  await expect.poll(() => seen(next)).toEqual(own);
  await next.close();
  return { ...client, own };
}

test('whoever looks closely at a camera of a link finds their own wall the next time', async () => {
  const { openTab, own } = await arrangeOwn();
  const sent = await openTab(link);
  await expect.poll(() => seen(sent)).toContain('Underground Garage');
  await sent.locator('.VideoPanel').first().dblclick();
  // Panels count from 0, so the first one is 0. Once the address tells of it, the close look has
  // been noted, and the next tab can show whether it has replaced the own wall.
  await expect.poll(() => addressed(sent)).toMatchObject({ zoomedPanel: 0 });
  const next = await openTab();
  await expect.poll(() => seen(next)).toEqual(own);
});

test('whoever searches what a link shows, and goes back, finds their own wall the next time', async () => {
  const { openTab, own } = await arrangeOwn();
  const sent = await openTab(link);
  await expect.poll(() => seen(sent)).toContain('Underground Garage');
  // Taken before search mode, so that going back can be compared with the whole wall of the link
  // and not just one name.
  const before = await seen(sent);
  await sent.locator('#search').click();
  await expect.poll(() => addressed(sent)).toMatchObject({ mode: 'search' });
  await sent.goBack();
  await expect.poll(() => seen(sent)).toEqual(before);
  const next = await openTab();
  await expect.poll(() => seen(next)).toEqual(own);
});

test('whoever goes back from a link, and forth to it once more, finds their own wall the next time', async () => {
  const { page, openTab, own } = await arrangeOwn();
  // Setting the hash inside the page adds an entry to the history of this tab, which goBack and
  // goForward can then move across.
  await page.evaluate(`location.hash = ${JSON.stringify(link)}`);
  await expect.poll(() => seen(page)).toContain('Underground Garage');
  await page.goBack();
  await expect.poll(() => seen(page)).toEqual(own);
  await page.goForward();
  await expect.poll(() => seen(page)).toContain('Underground Garage');
  const next = await openTab();
  await expect.poll(() => seen(next)).toEqual(own);
});

test('whoever goes back two steps at once, from another page, has that wall the next time', async () => {
  const { page, openTab, own } = await arrangeOwn();
  await page.getByRole('treeitem', { name: 'Main Gate', exact: true }).dblclick();
  await expect.poll(() => seen(page)).not.toEqual(own);
  await reloadAsShown(page);
  await page.goto('about:blank');
  // The history ends with the own wall, the wall with Main Gate and the blank page; the reload has
  // added no entry. Two steps back therefore pass over the newer wall and land on the own one.
  await page.evaluate('history.go(-2)');
  await expect.poll(() => seen(page)).toEqual(own);
  // The new tab has to follow the wall that was gone back to, although the one with Main Gate was
  // arranged later.
  const next = await openTab();
  await expect.poll(() => seen(next)).toEqual(own);
});

test('whoever goes back as far as the empty start finds their own wall the next time', async () => {
  const { page, openTab } = await openClient({ recorders: ['depot'] });
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await expect.poll(() => addressed(page)).toMatchObject({ mode: 'live', items: [] });
  await page.getByRole('button', { name: '4 panels', exact: true }).click();
  // In toMatchObject an array has to have the same length, while {} fits any object. This waits
  // for four filled panels, whatever they show.
  await expect.poll(() => addressed(page)).toMatchObject({ items: [{}, {}, {}, {}] });
  const own = await seen(page);
  await page.goBack();
  // The empty start has a single panel. Being back there must not replace the wall of four.
  await expect.poll(() => seen(page)).toHaveLength(1);
  const next = await openTab();
  await expect.poll(() => seen(next)).toEqual(own);
});

test('"Back" leads from a camera to the one that filled the room before, and to the map that it was opened from', async () => {
  const { page } = await openClient({ recorders: ['depot'] });
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  /** With its entry in the history, which comes a moment later. */
  const open = async (name: string, role: 'treeitem' | 'button' = 'treeitem') => {
    // Gives the id of the first item in the address, or undefined outside live mode and where no
    // panel is filled.
    const getId = async () => {
      const screen = await addressed(page);
      return screen?.mode === 'live' ? screen.items[0]?.itemId : undefined;
    };
    const before = await getId();
    await page.getByRole(role, { name, exact: true }).dblclick();
    // What follows a comma is cut off: the button "Main Gate, Camera" has to lead to a panel named
    // "Main Gate".
    await expect.poll(() => seen(page)).toEqual([name.replace(/,.*/, '')]);
    // Both undefined and the id from before keep the poll going, so it ends only when the address
    // names another item. Without this wait, goBack could leave from an entry that is not there
    // yet.
    await expect.poll(async () => [undefined, before].includes(await getId())).toBe(false);
  };
  await open('Reception');
  await open('Workshop');
  await page.goBack();
  await expect.poll(() => seen(page)).toEqual(['Reception']);
  await page.getByRole('button', { name: 'Maps', exact: true }).click();
  await open('Yard');
  await open('Main Gate, Camera', 'button');
  await page.goBack();
  await expect.poll(() => seen(page)).toEqual(['Yard']);
});

test('whoever stays, since something is unsaved, has the wall of today tomorrow', async () => {
  const { page, openTab, own } = await arrangeOwn();
  await page.getByRole('treeitem', { name: 'Main Gate', exact: true }).dblclick();
  await expect.poll(() => seen(page)).not.toEqual(own);
  const latest = await seen(page);
  await page.locator('#configuration').click();
  await expect.poll(() => addressed(page)).toMatchObject({ mode: 'configuration' });
  // The handler stands for something unsaved. From here on, each step back has to raise a dialog.
  await page.evaluate(`window.onbeforeunload = (event) => event.preventDefault()`);
  // Twice: to the wall of now, and to the one before.
  for (const _ of [1, 2]) {
    // The wait starts before the step back, because Playwright closes a dialog by itself when
    // nobody listens. Dismissing it means to stay.
    const asking = page.waitForEvent('dialog');
    await page.evaluate('history.back()');
    await (await asking).dismiss();
  }
  await page.evaluate('window.onbeforeunload = null');
  const next = await openTab();
  await expect.poll(() => seen(next)).toEqual(latest);
});

test('a system that was disconnected stays so, also where it is listed late after a reload', async () => {
  const { page, demo } = await openClient({ recorders: ['depot', 'warehouse'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  const { Warehouse: other } = await listIds(page);
  await publish(page, 'loadServer', other);
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'Warehouse']);
  await publish(page, 'logoutServer', DEPOT);
  await expect.poll(() => addressed(page)).toMatchObject({ disconnected: [DEPOT] });
  // The warehouse stays listed, so the page meets a list that lacks the depot, not an empty one.
  demo.removeRecorder(2);
  await reloadAsShown(page);
  await expect.poll(() => seen(page)).toEqual(Array(4).fill('Not Connected.'));
  await page.clock.install();
  // The depot is still missing at this second reload, so the disconnection has to outlast more
  // than one start without it.
  await reloadAsShown(page);
  await expect.poll(() => seen(page)).toEqual(Array(4).fill('Not Connected.'));
  demo.addRecorder('depot');
  // Waits for either outcome, the offer to log in or a panel with the camera. If the system came
  // back connected, the wait would still end, and the next check would show what the panels say
  // instead.
  await waitLong(
    page
      .getByRole('button', { name: 'Log in to Harbour Depot' })
      .or(page.locator('[aria-label*="Loading Dock"].VideoPanel'))
      .first(),
  );
  await expect.poll(() => seen(page)).toEqual(Array(4).fill('Log in to Harbour Depot'));
});

test('a system that was disconnected stays so under a new id', async () => {
  const { page, openElsewhere } = await openClient({ recorders: ['depot'], address: fourCameras });
  await expect.poll(() => addressed(page)).toMatchObject({ systems: [{ id: DEPOT }] });
  // The serial comes from the address that the page itself has written. The new address joins it
  // with id 7, while the page before knew the system as 2.
  const [serial = ''] = (await addressed(page))?.systems?.map((system) => system.serial) ?? [];
  const items = [{ panel: 0, systemId: '7', itemId: cameraIds.yard, kind: panelItem.camera }];
  const kept = writeAddress({
    mode: 'live',
    sidebar: 'cameras',
    layout: layouts[0],
    items,
    systems: [{ id: '7', serial }],
    disconnected: ['7'],
  });
  // Only the serial can tell that 7 means the depot here. The disconnection has to move along with
  // it, so that the panel offers a log-in and shows no video.
  const live = await openElsewhere(`#${kept}`);
  await expect.poll(() => seen(live)).toEqual(['Log in to Harbour Depot']);
});

test('live video that is arranged in the tab of a replay is there after a reload in search', async () => {
  const items = [{ panel: 0, systemId: DEPOT, itemId: cameraIds.yard, kind: panelItem.camera }];
  // From 15 minutes ago to 5 minutes ago, in milliseconds.
  const span = { start: Date.now() - 900_000, end: Date.now() - 300_000 };
  const replay = writeAddress({
    mode: 'search',
    searchMode: 'timeline',
    layout: layouts[0],
    items,
    audioInputs: [],
    span,
    isQuickReplay: true,
  });
  const { page } = await openClient({ recorders: ['depot'], address: `#${replay}` });
  await page.locator('#metaBar').getByRole('button', { name: 'Container Yard' }).waitFor();
  await page.locator('#live').click();
  await page.getByRole('treeitem', { name: 'Aisle 3', exact: true }).press('Enter');
  await expect.poll(() => seen(page)).toEqual(['Aisle 3']);
  await page.locator('#search').click();
  // Reloaded in search mode, the tab has to keep two things apart: the replay with Container Yard,
  // and the live video with Aisle 3.
  await reloadAsShown(page);
  await page.locator('#metaBar').getByRole('button', { name: 'Container Yard' }).waitFor();
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(['Aisle 3']);
});
