/*
 * Checks that the hash of the client's address describes the screen well enough to bring it back
 * after a reload, in a new tab or in another browser, and that it follows what the user does.
 * Tests build a hash with the address writers, open the client on it, and compare what the panels
 * show by seen and what the hash holds by addressed. As the page updates both in its own time,
 * most comparisons are polled. Further cases cover damaged hashes, systems that are absent,
 * renumbered or want a log-in, and replays in windows of their own.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { readAddress } from '../../../www/scripts/advanced/address/readAddress';
import { writeAddress, writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { panelItem } from '../../../www/scripts/advanced/core/addressCodes';
import { layouts } from '../../../www/scripts/advanced/core/layouts';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { createDamagedAddress } from '../../addresses';
import { openClient } from './openClient';
import { seen } from './seen';
import { listIds, listLoaded, publish, reloadAsShown, typeLogin } from './systems';
import { waitLong } from './waitLong';

const DEPOT = '2';
const NORTH_GATE = '1';
const FRONT_DOOR = 771;

/**
 * The order counts: the id at each place belongs to the name at the same place in fourNames, and
 * the tests compare the panels in that order.
 */
const shownIds = [cameraIds.loadingDock, cameraIds.mainGate, cameraIds.reception, cameraIds.yard];
/** With ids as the client writes them. */
const fourCameras = `#${writeCameraAddress(DEPOT, shownIds.map(String))}`;
const fourNames = ['Loading Dock', 'Main Gate', 'Reception', 'Container Yard'];

/** The screen that the page's address would bring back. */
const addressed = async (page: Page) => readAddress(new URL(page.url()).hash.slice(1));

test('an address opens its cameras with no question, in any browser, and keeps up with the user', async () => {
  const { page, openElsewhere } = await openClient({
    recorders: ['depot', 'northGate'],
    address: fourCameras,
  });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  expect(await page.getByRole('dialog').count()).toBe(0);

  // Puts a recorder in place of history.replaceState that keeps the third argument, the URL, and
  // writes nothing to the address. As writes is a global of the page, later evaluate calls can
  // read it.
  await page.evaluate('writes = []; history.replaceState = (...args) => writes.push(args[2])');
  await publish(page, 'changePanelLayout', layouts[9]);
  await expect.poll(() => page.evaluate('writes.length')).toBe(1);
  // The recorder is a property of the history object itself, so deleting it uncovers the browser's
  // own method again. The steps below need that, since they read the real address.
  await page.evaluate('delete history.replaceState');
  await publish(page, 'changePanelLayout', layouts[2]);
  await page.getByRole('treeitem', { name: 'Aisle 3', exact: true }).press('Enter');
  await expect.poll(() => seen(page)).toContain('Aisle 3');
  await publish(page, 'zoomPanel', 1);
  await expect.poll(() => addressed(page)).toMatchObject({ zoomedPanel: 1 });

  // The names are taken from the page, not written out, since the reload and the other browser
  // have to show whatever this one shows now.
  const zoomed = await seen(page);
  await page.reload();
  await expect.poll(() => seen(page)).toEqual(zoomed);
  const elsewhere = await openElsewhere(new URL(page.url()).hash);
  await expect.poll(() => seen(elsewhere)).toEqual(zoomed);
  expect(await addressed(elsewhere)).toEqual(await addressed(page));
});

test('"Back" takes back a double click, also for the next visit, which connects nothing that the user has left', async () => {
  const { page, openTab } = await openClient({ recorders: ['depot', 'warehouse'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  await page.getByRole('treeitem', { name: 'Aisle 3', exact: true }).dblclick();
  await expect.poll(() => seen(page)).toContain('Aisle 3');
  // Waits until the address no longer has four items with Loading Dock first, so that going back
  // starts from an address that already holds the change.
  await expect
    .poll(() => addressed(page))
    .not.toMatchObject({ items: [{ itemId: `${shownIds[0]}` }, {}, {}, {}] });
  await page.goBack();
  await expect.poll(() => seen(page)).toEqual(fourNames);

  await page.locator('#configuration').click();
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  // The reload happens in the configuration, so the four cameras must come from what was kept, and
  // show once live video is chosen.
  await reloadAsShown(page);
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(fourNames);

  const { Warehouse: other } = await listIds(page);
  // One system is connected and the other logged out, so that the new tab has one to connect and
  // one to leave alone.
  await publish(page, 'loadServer', other);
  await publish(page, 'logoutServer', DEPOT);
  const tab = await openTab();
  // One offer for each of the four panels, as all their cameras belong to the system that was
  // logged out.
  const offers = Array(4).fill('Log in to Harbour Depot');
  await expect.poll(() => seen(tab)).toEqual(offers);
  await reloadAsShown(tab);
  await expect.poll(() => seen(tab)).toEqual(offers);
  // Only the warehouse may have its list loaded: naming the depot in the address must not connect
  // it after the user has logged out.
  await expect.poll(() => listLoaded(tab)).toEqual(['Warehouse']);
  // Four buttons bear this name, and a click needs a single one. Using the first is enough to
  // bring all four cameras back.
  await tab.getByRole('button', { name: 'Log in to Harbour Depot' }).first().click();
  await expect.poll(() => seen(tab)).toEqual(fourNames);
});

test('a panel that filled the room in a search leaves live video as it was, also in the address', async () => {
  const { page } = await openClient({ recorders: ['depot'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  await page.locator('#search').click();
  // The zoom is made in the search, where panel 0 fills the room. Live video must still show four
  // panels afterwards.
  await publish(page, 'zoomPanel', 0);
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(fourNames);
  await expect.poll(() => addressed(page)).toMatchObject({ mode: 'live', items: [{}, {}, {}, {}] });
  // Holds when zoomedPanel is absent and also when it is there without a number, so the test does
  // not depend on how "no zoom" is written.
  expect(await addressed(page)).not.toMatchObject({ zoomedPanel: expect.any(Number) });
});

test('an address that the user changes loads the page anew', async () => {
  const { page } = await openClient({ recorders: ['depot'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  // Setting the hash from a script stands in for the user's typing. The browser puts the "#" in
  // front itself.
  await page.evaluate(`location.hash = '${writeCameraAddress(DEPOT, [cameraIds.garage])}'`);
  await expect.poll(() => seen(page)).toEqual(['Underground Garage']);
});

test('while the page loads for another address, nothing of the old screen is written there', async () => {
  const { page } = await openClient({ recorders: ['depot'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  // Takes the resolve function out of the promise, so that the test can let the held navigation go
  // at a moment of its choice.
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**', async (route) => {
    // Only the request for the page itself is held. The old page therefore stays alive with the
    // new address already in place, which is the state under test.
    if (route.request().isNavigationRequest()) await isAnswered;
    await route.continue();
  });
  const next = `#${writeCameraAddress(DEPOT, [`${cameraIds.garage}`])}`;
  // The event fires later than the assignment, so a listener added after it is still in time. The
  // zoom would normally be written to the address, and the timeout reads the hash only after the
  // handlers have run. The result must still be the new hash, "#" included.
  const written = await page.evaluate(`new Promise((resolve) => {
    location.hash = '${next}';
    addEventListener('hashchange', () => {
      KZ.publish('zoomPanel', 1);
      setTimeout(() => resolve(location.hash)); // after whatever this has the page write
    });
  })`);
  expect(written).toBe(next);
  // Lets the navigation continue, and the page then loads for the garage.
  answer();
  await expect.poll(() => seen(page)).toEqual(['Underground Garage']);
});

test('an address that the user changes while something is unsaved, and then stays, follows them as before', async () => {
  const { page } = await openClient({ recorders: ['depot'], address: fourCameras });
  await page.getByRole('treeitem', { name: 'Aisle 3', exact: true }).press('Enter');
  // Stands for unsaved work: with this handler the browser asks before it leaves. Browsers ask
  // only on a page that has been used, which the key press above sees to.
  await page.evaluate(`addEventListener('beforeunload', (event) => event.preventDefault())`);
  const asking = page.waitForEvent('dialog');
  await page.evaluate(`location.hash = '${writeCameraAddress(DEPOT, [cameraIds.garage])}'`);
  // Dismissing means staying, so the old page goes on under an address that was changed by hand.
  await (await asking).dismiss();
  await publish(page, 'zoomPanel', 1);
  // The address must hold the four panels of the old screen again, not the single camera that was
  // typed, and take up the new zoom.
  await expect.poll(() => addressed(page)).toMatchObject({ zoomedPanel: 1, items: [{}, {}, {}, {}] });
  // The handler that asks is still on the page, so any later question is accepted and cannot hold
  // up leaving it.
  page.on('dialog', (dialog) => dialog.accept());
});

test('a system that wants a log-in gets its cameras back after it, and loses nothing until then', async () => {
  // Each item shows another state: panel 0 wants a log-in, panel 1 can be shown, panel 2 is left
  // out and stays empty, and panel 3 names a camera that the depot does not have.
  const items = [
    { panel: 0, systemId: NORTH_GATE, itemId: `${FRONT_DOOR}`, kind: panelItem.camera },
    { panel: 1, systemId: DEPOT, itemId: `${cameraIds.mainGate}`, kind: panelItem.camera },
    { panel: 3, systemId: DEPOT, itemId: 99_999, kind: panelItem.camera },
  ];
  const address = writeAddress({ mode: 'live', sidebar: 'cameras', layout: layouts[1], items });
  const { page } = await openClient({ recorders: ['depot', 'northGate'], address: `#${address}` });
  await page.getByRole('dialog', { name: 'Log In' }).waitFor();
  // Closing the dialog must lose nothing: the panel offers the log-in instead, and the address
  // keeps all three items.
  await page.keyboard.press('Escape');
  const missing = 'Not available on Harbour Depot. Log in to Harbour Depot';
  await expect
    .poll(() => seen(page))
    .toEqual(['Log in to North Gate', 'Main Gate', 'drag camera here', missing]);
  // The comparison does not convert types, so 99_999 must still be a number and the other ids
  // strings, just as they were written.
  expect(await addressed(page)).toMatchObject({ items });

  await page.getByRole('button', { name: 'Log in to North Gate' }).click();
  await typeLogin(page, 'admin', 'gate');
  await expect.poll(() => seen(page)).toEqual(['Front door', 'Main Gate', 'drag camera here', missing]);
  await page.getByRole('button', { name: 'Log in to Harbour Depot' }).click();
  await typeLogin(page, 'admin', 'harbour');
  // After a log-in as administrator the offer disappears from the text, while the camera remains
  // unavailable. The address keeps it even then.
  await expect.poll(async () => (await seen(page))[3]).toBe('Not available on Harbour Depot.');
  await expect.poll(() => addressed(page)).toMatchObject({ items });
});

/**
 * The place of a camera among the arguments becomes its panel: searched(DEPOT, a, b) puts a in
 * panel 0 and b in panel 1. Months count from zero in Date.UTC, so the span is 12 May 2026, 9 to
 * 10 o'clock UTC.
 */
const searched = (systemId: string, ...cameras: number[]) => ({
  mode: 'search' as const,
  searchMode: 'thumbnail' as const,
  items: cameras.map((itemId, panel) => ({ panel, systemId, itemId, kind: panelItem.camera })),
  audioInputs: [],
  span: { start: Date.UTC(2026, 4, 12, 9), end: Date.UTC(2026, 4, 12, 10) },
});

const writeSearch = (...cameras: number[]) => writeAddress(searched(DEPOT, ...cameras));

/**
 * Differs from run to run and is part of the test names, so a failure tells which seed and number
 * its address was made from.
 */
const seed = `${Date.now()}`;
const named = { systemId: DEPOT, cameraIds: Object.values(cameraIds) };

// Six cases: one address that is well formed but names a camera that does not exist, and five
// damaged ones, numbered 0 to 4.
test.each([
  { damage: 'a camera that is gone', address: writeSearch(cameraIds.yard, 99_999) },
  ...Array.from({ length: 5 }, (_, number) => ({
    damage: `number ${number} of seed ${seed}`,
    address: createDamagedAddress(named, seed, number),
  })),
])('an address with $damage leaves a page that answers the next click', async ({ address }) => {
  // Video would keep a busy machine busy, and is no matter of addresses.
  const { page } = await openClient({
    recorders: ['depot'],
    address: `#${address}`,
    prepare: (service) => service.hold(urls.video),
  });
  // Alerts may tell what could not be had, and want to be closed first, one after the other.
  const closeLast = () => page.keyboard.press('Escape');
  // Playwright runs this whenever a dialog is in the way of an action. It must not wait for the
  // dialog to vanish, since the next alert may match the same locator at once.
  await page.addLocatorHandler(page.locator('dialog').last(), closeLast, { noWaitAfter: true });
  // A pressed mode button shows that the page has settled on some mode. Which one does not matter,
  // as damage may have changed it.
  await page.locator('#ModeButtons [aria-pressed=true]').waitFor();
  await page.getByRole('button', { name: 'Configuration' }).first().click();
  await page.locator('#configuration[aria-pressed=true]').waitFor();
});

test('a search comes back from its address, with the span and the kind that it had', async () => {
  const search = writeSearch(cameraIds.yard);
  // The hash is base64 of JSON, and is decoded here without readAddress, so the fields are
  // compared exactly as they stand in the address.
  const { st, et, sm, m } = JSON.parse(atob(search));
  const { page } = await openClient({ recorders: ['depot'], address: `#${search}` });
  // Waits until the camera of the search is on the page, so that the hash is compared after the
  // search was taken up.
  await page.locator('#metaBar').getByRole('button', { name: 'Container Yard' }).waitFor();
  const readHash = () => JSON.parse(atob(new URL(page.url()).hash.slice(1)));
  await expect.poll(readHash).toMatchObject({ st, et, sm, m });
});

test.each(['timeline', 'thumbnail'] as const)(
  'the panels of a search by its %s say what it waits for, also in a window of another size',
  async (searchMode) => {
    const { page, demo } = await openClient({
      recorders: ['northGate'],
      address: `#${writeAddress({ ...searched(NORTH_GATE, FRONT_DOOR), layout: layouts[0], searchMode })}`,
    });
    await page.getByRole('dialog', { name: 'Log In' }).getByRole('button', { name: 'Cancel' }).click();
    await page.locator('#SearchButton').waitFor();
    // The size changes while the panel still waits for a log-in, so the offer must be usable in
    // the new layout too.
    await page.setViewportSize({ width: 1100, height: 700 });
    const offer = page.getByRole('button', { name: 'Log in to North Gate' });
    await offer.click();
    // Held before the log-in, or the camera list could arrive before the text about connecting was
    // seen.
    demo.hold(urls.getCameraList);
    await typeLogin(page, 'admin', 'gate');
    await expect.poll(() => seen(page)).toEqual([expect.stringContaining('Connecting to North Gate…')]);
    demo.release(urls.getCameraList);
    await page.locator('#metaBar').getByRole('button', { name: 'Front door' }).waitFor();
  },
);

// With the depot as the only recorder, removing it leaves the list empty. With the north gate
// beside it, another system remains that must not take its place.
test.each([
  { listed: 'no system', recorders: ['depot'] as const, by: 'whoever has seen it before' },
  { listed: 'only others', recorders: ['depot', 'northGate'] as const, by: 'whoever has seen it before' },
  { listed: 'only others', recorders: ['depot', 'northGate'] as const, by: 'a newcomer' },
])(
  'while the web service lists $listed, their list stands in for what the address names, which comes back with its system, opened by $by',
  async ({ recorders, by }) => {
    const { page, demo } = await openClient({ recorders, address: fourCameras });
    await expect.poll(() => seen(page)).toEqual(fourNames);
    const before = await addressed(page);
    demo.removeRecorder(DEPOT);
    // Clearing the storage makes a newcomer of the same browser, so that nothing but the address
    // can tell what was open.
    if (by === 'a newcomer') await page.evaluate('localStorage.clear()');
    // Installed before the reload, so that the reloaded page runs on this clock from its start.
    await page.clock.install();
    await page.reload();
    await waitLong(page.locator('#configuration[aria-pressed=true]'));
    await page.getByText('Connecting to the systems…').waitFor({ state: 'hidden' });
    // The page shows the configuration, yet the address must still be the one of the live wall, or
    // the wall could not come back below.
    expect(await addressed(page)).toEqual(before);

    demo.addRecorder('depot');
    // Nobody clicks here: the return of the system alone must lead from the configuration back to
    // live video.
    await waitLong(page.locator('#live[aria-pressed=true]'));
    await expect.poll(() => seen(page)).toEqual(fourNames);
    expect(await addressed(page)).toEqual(before);
  },
);

test('an address finds its system where another web service has given that a new id, and shows no other in its place', async () => {
  const { page, openElsewhere } = await openClient({ recorders: ['depot'], address: fourCameras });
  // The serial is read from the address, so the page has to have written its systems there first.
  await expect.poll(() => addressed(page)).toMatchObject({ systems: [{ id: DEPOT }] });
  const [serial = ''] = (await addressed(page))?.systems?.map((system) => system.serial) ?? [];
  // The ids are crossed on purpose: '7' carries the serial of the running depot, and the depot's
  // own id carries the serial of another system.
  const systems = [
    { id: '7', serial },
    { id: DEPOT, serial: 'of one that is gone' },
  ];
  const items = [
    { panel: 0, systemId: '7', itemId: cameraIds.yard, kind: panelItem.camera },
    { panel: 1, systemId: DEPOT, itemId: cameraIds.mainGate, kind: panelItem.camera },
  ];
  const kept = writeAddress({ mode: 'live', sidebar: 'cameras', layout: layouts[1], items, systems });
  const live = await openElsewhere(`#${kept}`);
  // Panel 0 finds its camera by the serial, although no running system has the id '7'. Panel 1
  // stays unconnected, although the depot has both the id '2' and a Main Gate: a serial that
  // differs outweighs an equal id.
  const shown = ['Container Yard', 'Not Connected.', 'drag camera here', 'drag camera here'];
  await expect.poll(() => seen(live)).toEqual(shown);
  // The page has put the depot's present id in place of '7'. The second entry, matched by any
  // object, shows that the system that is gone stays listed.
  await expect.poll(() => addressed(live)).toMatchObject({ systems: [{ id: DEPOT, serial }, {}] });
  // The rewritten address is now the source, and panel 1 must still not fall to the depot.
  await live.reload();
  await expect.poll(() => seen(live)).toEqual(shown);

  const search = await openElsewhere(`#${writeAddress({ ...searched('7', cameraIds.yard), systems })}`);
  await search.locator('#metaBar').getByRole('button', { name: 'Container Yard' }).waitFor();
});

/** The user chooses another mode than that of the address before any system is listed. */
async function chooseConfiguration() {
  const { demo, page } = await openClient({
    recorders: ['depot'],
    address: fourCameras,
    // The hold is set up in prepare because the client may ask for the list as soon as it opens.
    // The click below then comes before any system is known.
    prepare: (service) => service.hold(urls.getServerList),
  });
  await page.locator('#configuration').click();
  demo.release(urls.getServerList);
  return page;
}

test('a wall whose turn has not come yet outlives a reload in the configuration', async () => {
  const page = await chooseConfiguration();
  // The address has taken up the mode that was chosen. The cameras must still survive the reload,
  // as the last step shows.
  await expect.poll(() => addressed(page)).toMatchObject({ mode: 'configuration' });
  await reloadAsShown(page);
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(fourNames);
});

test('a mode that the user has chosen stays, and the address waits until it is its turn', async () => {
  const page = await chooseConfiguration();
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
  // The list is loaded, so the address could be followed by now. The pressed button shows that
  // this does not take the user out of the configuration.
  expect(await page.locator('#configuration').getAttribute('aria-pressed')).toBe('true');
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(fourNames);
});

test('a replay opens in a window of its own, with nothing but the video, and its address in a tab like any other', async () => {
  const { page, openTab } = await openClient({ recorders: ['depot'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  // The wait for the window starts before the message that opens it, or the event could be missed.
  const opening = page.waitForEvent('popup');
  await publish(page, 'quickReplayHash', 'layout', 'live', null, DEPOT);
  const replay = await opening;
  await expect.poll(() => seen(replay)).toEqual(fourNames);
  await expect.poll(() => replay.title()).toBe('brinmoorReplay');
  expect(await replay.locator('#Toolbar').isVisible()).toBe(false);
  await replay.reload();
  await expect.poll(() => seen(replay)).toEqual(fourNames);
  await replay.locator('#Toolbar').waitFor({ state: 'hidden' });
  // The same hash in an ordinary tab does show the toolbar, so the address alone does not make a
  // page a bare replay.
  const tab = await openTab(new URL(replay.url()).hash);
  await expect.poll(() => seen(tab)).toEqual(fourNames);
  expect(await tab.locator('#Toolbar').isVisible()).toBe(true);
});

test('a replay of a recording plays whatever has failed before, with as much room as live video has', async () => {
  const { page, demo } = await openClient({ recorders: ['depot'], address: fourCameras });
  await expect.poll(() => seen(page)).toEqual(fourNames);
  // The failure is in place before the window opens, so the first search of the replay meets it.
  demo.answer(urls.search, { status: 500 });
  const opening = page.waitForEvent('popup');
  const endTime = Date.now();
  const range = { startTime: endTime - 300_000, endTime };
  await publish(page, 'quickReplayHash', 'video', 'search', 0, null, range);
  const replay = await opening;
  await replay.locator('#SearchButton').waitFor();
  // While the panel is not there its height is undefined, the assertion fails, and the poll tries
  // again.
  await expect
    .poll(async () => (await replay.locator('#Right .panelContainer').boundingBox())?.height)
    .toBeGreaterThan(450);
  // Makes sure that a search was really asked for under the failure before it is lifted. The speed
  // in the search bar then shows that the replay has recovered.
  await expect.poll(() => demo.requests(urls.search).length).toBeGreaterThan(0);
  demo.release(urls.search);
  await replay.locator('#SearchBar').getByText('1x').waitFor();
});

test('a replay of what the user may not search leaves a window that can be used', async () => {
  // The address of an ordinary search is decoded, gets the field er, and is encoded again in the
  // same form.
  const replay = { ...JSON.parse(atob(writeSearch(cameraIds.yard))), er: 1 };
  const address = `#${btoa(JSON.stringify(replay))}`;
  const { page, openTab } = await openClient({
    recorders: ['depot'],
    prepare: (demo) => demo.takeRights(DEPOT, 'search'),
  });
  const opening = page.waitForEvent('popup');
  // The window gets its name in the same turn of the script that opens it, so the name is there
  // before the page inside runs.
  await page.evaluate(`open(location.pathname + '${address}', '_blank', 'width=900').name = 'replay'`);
  const opened = await opening;
  await opened.getByText('You do not have permission to search.').waitFor();
  await opened.locator('#live[aria-pressed=true]').waitFor();
  expect(await seen(opened)).toEqual(['drag camera here']);
  // Having fallen back to live video, the window must stop counting as a replay in its address
  // too, and the left side appears so that it can be used.
  expect(await addressed(opened)).toMatchObject({ isQuickReplay: false });
  await expect.poll(() => opened.locator('#Left').isVisible()).toBe(true);

  // Stored before the tab opens, so that the tab meets a left side that the user has closed.
  // Unlike in the replay window, it must not be opened there.
  await page.evaluate(`localStorage.setItem('leftNavSizeChange', '[0]')`);
  const tab = await openTab(address);
  await tab.locator('#live[aria-pressed=true]').waitFor();
  expect(await tab.locator('#Left').isVisible()).toBe(false); // as the user has left it
});
