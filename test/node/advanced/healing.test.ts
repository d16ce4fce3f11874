/*
 * Checks that a page recovers by itself once systems, lists or texts that failed can be had again.
 * The tests make the demo service refuse log-ins or answer a path badly, look at what the page
 * does meanwhile, then undo that and wait for the result. Where the page might wait before it asks
 * again, "hurrying" sends it an event before each look, so that polling need not sit through the
 * delays. The requests that the service has recorded tell whether the page asked again or kept
 * quiet.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { readAddress } from '../../../www/scripts/advanced/address/readAddress';
import { writeAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { openClient } from './openClient';
import {
  askForPassword,
  listIds,
  listLoaded,
  publish,
  reloadAsShown,
  storeChoices,
  typeLogin,
} from './systems';

/** Looks at something after the page has asked for all that is missing, as it does when the network has come back. */
const hurrying =
  <Seen>(page: Page, look: () => Seen) =>
  async () => {
    // Under expect.poll the event is sent before each look, not just once. The look follows at
    // once, without waiting for the requests that the event sets off, so a single call can still
    // see the old state.
    await page.evaluate(`dispatchEvent(new Event('online'))`);
    return look();
  };

/** The names of what the panels show. */
const listShown = (page: Page): Promise<string[]> =>
  page.evaluate(`KZ.controller.state.currentPanelItems.items.map((item) => (item === -1 ? '' : item.name))`);

const countLogins = (demo: DemoService) =>
  demo.requests(urls.login).filter(({ method }) => method === 'POST').length;

test('a system that restarts is logged in to again, however long that fails, and nobody types anything', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  // With this choice stored, the reload leads to the question for a password, which typeLogin
  // answers.
  await storeChoices(page, { prompt: [id] });
  await page.reload();
  await typeLogin(page, 'operator', 'pä ss&1');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  await page.locator('#live').click();
  await page.locator(`[id="live-${id}"] [id^="cam-"]`).first().dblclick();

  // Log-ins are refused before the sessions end. The other way round, a quick log-in could slip
  // through in between, and the list would not become empty.
  demo.refuseLogins(id, 500);
  demo.endSessions();
  await expect.poll(() => listLoaded(page)).toEqual([]);
  await page.locator('.treeNotice', { hasText: 'Connecting…' }).waitFor();
  const before = countLogins(demo);
  // With 4 log-ins before, this needs at least 7, so one or two further tries are not enough.
  await expect.poll(hurrying(page, () => countLogins(demo))).toBeGreaterThan(before + 2);
  expect(await page.getByRole('dialog').count()).toBe(0);
  demo.refuseLogins(id);
  await expect.poll(hurrying(page, () => listLoaded(page))).toEqual(['North Gate']);
});

test('a password that was refused waits for the user, and is never sent again', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', 'wrong');
  await page.getByRole('alert').getByText('Login failed. Invalid username/password.').waitFor();
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Only the push to ask again matters here, so there is nothing to look at.
  await hurrying(page, () => {})();
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await page.getByRole('dialog', { name: 'Log In' }).waitFor();
  // The one log-in is the wrong password from above. Neither the push nor "Connect All" may send
  // it a second time.
  expect(countLogins(demo)).toBe(1);
});

test.each([
  { what: 'the list of cameras', path: urls.getCameraList, answer: { status: 500 }, isLoaded: false },
  { what: 'the list of cameras', path: urls.getCameraList, answer: { lists: 'empty' }, isLoaded: true },
  { what: 'the list of soft triggers', path: urls.trigger, answer: { status: 500 }, isLoaded: true },
  { what: 'the list of systems', path: urls.getServerList, answer: { lists: 'empty' }, isLoaded: false },
] as const)(
  'where $what comes as $answer at the start, the panels wait for their cameras, which come by themselves',
  async ({ path, answer, isLoaded }) => {
    const { page: first, demo, openTab } = await openClient({ recorders: ['depot'] });
    const { 'Harbour Depot': systemId = '' } = await listIds(first);
    // The id is written as text, since the same items are compared with what readAddress returns,
    // and toMatchObject does not take 5 for '5'.
    const items = [{ panel: 0, systemId, itemId: `${cameraIds.mainGate}`, kind: 1 as const }];
    demo.answer(path, answer);
    const page = await openTab(`#${writeAddress({ mode: 'live', sidebar: 'cameras', items })}`);
    // A second request proves that the page has not settled for the first answer.
    await expect.poll(() => demo.requests(path).length).toBeGreaterThan(1);
    // Where isLoaded is false, nothing is asserted about loading, and the case goes on to the
    // address.
    if (isLoaded) await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
    const readItems = () => readAddress(new URL(page.url()).hash.slice(1));
    // The address has to name the camera while its list is missing. Had the page dropped the panel
    // by now, nothing would be left to fill after the release.
    expect(await hurrying(page, readItems)()).toMatchObject({ items });

    demo.release(path);
    await expect.poll(hurrying(page, () => listShown(page))).toEqual(['Main Gate']);
    await expect
      .poll(() => page.evaluate('KZ.controller.state.serversInfo[0].instance.triggers.length'))
      .toBeGreaterThan(0);
  },
);

test('a page that nobody has touched begins anew once it can have the texts of its language', async () => {
  const { page, demo } = await openClient({
    browser: { locale: 'de' },
    prepare: (service) => service.answer(pages.resource, { status: 500 }),
  });
  // To look at a page counts as a touch.
  await page.addInitScript(
    `Object.defineProperty(navigator, 'userActivation', { value: { hasBeenActive: false } })`,
  );
  // An init script runs only in documents that load after it was added, hence the reload.
  await page.reload();
  const nameOf = (button: string) => page.getByRole('button', { name: button, exact: true }).isVisible();
  // The English words show that the page does without the German texts. The same button has to
  // change its name after the release.
  await expect.poll(() => nameOf('Connect All')).toBe(true);
  demo.release(pages.resource);
  await expect.poll(hurrying(page, () => nameOf('Alle verbinden'))).toBe(true);
});

test('a list that was empty for long is asked for once more when its section is opened', async () => {
  const { page, demo } = await openClient({
    recorders: ['depot'],
    prepare: (service) => service.answer(urls.map, { lists: 'empty' }),
  });
  await page.clock.install();
  await page.reload();
  const [id] = Object.values(await listIds(page));
  await publish(page, 'loadServer', id);
  await page.locator('#live').click();
  const countLater = async () => {
    // Each look moves the installed clock on by 5 seconds, so polling also makes time pass for the
    // page.
    await page.clock.runFor(5000);
    return demo.requests(urls.map).length;
  };
  await expect.poll(countLater).toBeGreaterThan(2);
  // Goes on until a whole minute, 12 steps of 5 seconds, brings no new request. With 3 requests
  // before a minute and 4 after it, the loop runs again; with 4 and 4 it ends. Without this rest,
  // the maps could come by themselves after the release, and the click would prove nothing.
  for (let before = 0; before < demo.requests(urls.map).length; ) {
    before = demo.requests(urls.map).length;
    for (let times = 0; times < 12; times += 1) await countLater();
  }
  demo.release(urls.map);
  await page.locator('#sideBar3').click();
  await page.getByRole('treeitem', { name: 'Ground Floor' }).first().waitFor();
});

test('at rest, a page whose systems have answered asks for the lists on the screen alone, and for each once a minute at most', async () => {
  const { page, demo } = await openClient({ recorders: ['depot', 'oldMill', 'warehouse', 'boathouse'] });
  await page.clock.install();
  await page.reload();
  const ids = await listIds(page);
  for (const name of ['Harbour Depot', 'Warehouse']) await publish(page, 'loadServer', ids[name]);
  await page.locator('#live').click();
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'Warehouse']);
  const shown: readonly string[] = [urls.getCameraList, urls.audio];
  const others: readonly string[] = [urls.map, urls.groups, urls.getViewList];
  const countNextMinute = async () => {
    // Emptied first, so that the counts belong to the coming minute alone.
    demo.forgetRequests();
    await page.clock.runFor(60_000);
    return (path: string) => demo.requests(path).length;
  };
  const isAtRest = async () => {
    const count = await countNextMinute();
    return shown.every((path) => count(path) <= 2) && others.every((path) => count(path) === 0); // of two systems
  };
  // Before, what was empty is asked for twice more. A request that takes long may count for the next minute.
  await expect.poll(async () => (await isAtRest()) && (await isAtRest())).toBe(true);
});

test('an address keeps its cameras where the web service lists no systems for a while', async () => {
  const { page, demo } = await openClient();
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await page.locator('#live').click();
  await page.locator(`[id="cam-${cameraIds.frontDoor}_2"]`).dblclick();
  await expect.poll(() => listShown(page)).toContain('Front Door');

  // This is a success with nothing in it, not an error, so the page has to doubt an answer that
  // looks valid.
  demo.answer(urls.getServerList, { body: { success: true, list: [] } });
  demo.forgetRequests();
  await reloadAsShown(page);
  const countLists = () => demo.requests(urls.getServerList).length;
  await expect.poll(hurrying(page, countLists)).toBeGreaterThan(3); // when an empty list is believed
  demo.release(urls.getServerList);
  await expect.poll(hurrying(page, () => listShown(page))).toContain('Front Door');
});
