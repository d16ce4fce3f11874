/*
 * Checks what the client keeps in the browser from one visit to the next and shares between
 * windows: choices and settings in local storage, log-ins in a database. A test brings about a
 * state by using the page or by writing to local storage, then reloads or opens another tab and
 * looks at what the page makes of it. Scripts added with `addInitScript` act from the next load
 * on, so the reload after them is part of the setup.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openClient } from './openClient';
import { COUNT_KEPT } from './stored';
import {
  askForPassword,
  configuration,
  listIds,
  listLoaded,
  openConfigPage,
  publish,
  storeChoices,
  typeLogin,
} from './systems';
import { waitLong } from './waitLong';

/**
 * Read inside the page, this gives the choices it works with at the moment, which need not be the
 * text in local storage.
 */
const CHOICES = 'KZ.controller.state.localStorageInfo';

test('a page that may store nothing works until it is left', async () => {
  const { page } = await openClient({ recorders: ['depot'] });
  // The getters run before the page's own scripts and throw as soon as the name is touched, not
  // just when a method is called. A check for whether storage exists therefore throws too.
  await page.addInitScript(`
    for (const name of ['localStorage', 'indexedDB']) {
      Object.defineProperty(window, name, {
        get() {
          throw new DOMException('forbidden', 'SecurityError');
        },
      });
    }
  `);
  await page.reload();
  const { 'Harbour Depot': id } = await listIds(page);
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  await publish(page, 'loadServer', id);
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
  await page.locator('#live').click();
  await page.locator('#live[aria-pressed=true]').waitFor();
});

test('two windows keep what each of them has chosen', async () => {
  const { page, openTab } = await openClient({ recorders: ['depot', 'warehouse', 'northGate'] });
  const ids = await listIds(page);
  const other = await openTab();
  // The other window has to be up before the first choice is made, so that it learns of it while
  // running and not from its start.
  await listIds(other);
  await publish(page, 'loadServer', ids['Harbour Depot']);
  await expect.poll(() => other.evaluate(`${CHOICES}.enabled`)).toEqual([ids['Harbour Depot']]);
  const depot = other.getByRole('row').filter({ hasText: 'Harbour Depot' });
  await depot.getByText('Not Connected.').waitFor(); // and no longer that the user has disconnected it
  await askForPassword(other, ids['North Gate'] ?? '');
  await typeLogin(other, 'operator', 'pä ss&1');
  await expect
    .poll(() => page.evaluate(`${CHOICES}.token.map((entry) => entry.username)`))
    .toEqual(['operator']);
  await expect
    .poll(() => page.evaluate(`${CHOICES}.enabled`))
    .toEqual([ids['Harbour Depot'], ids['North Gate']]);
  await publish(page, 'loadServer', ids.Warehouse);
  // North Gate is among the enabled ids here too, but was connected in the other window, so it is
  // not loaded in this one until the reload.
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'Warehouse']);

  await page.reload();
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'North Gate', 'Warehouse']);
});

test('what one window disconnects and sets holds in the other, which keeps its own connection', async () => {
  const { demo, page, openTab } = await openClient({ recorders: ['northGate'], address: configuration });
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', 'pä ss&1');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  const other = await openTab(configuration);
  await expect.poll(() => listLoaded(other)).toEqual(['North Gate']);

  // The clock has to be in place before the reload, so that the page sets its timers by it.
  await other.clock.install();
  await other.reload();
  await expect.poll(() => listLoaded(other)).toEqual(['North Gate']);
  // Takes the system out of the choices of both windows. The other one keeps its connection all
  // the same, and even renews it after its session has ended.
  await publish(page, 'logoutServer', id);
  await expect.poll(() => other.evaluate(`${CHOICES}.enabled`)).toEqual([]);
  demo.endSessions();
  await other.clock.fastForward(60_000); // at once, so that no time runs out for the log-in that follows
  // One log-in is the other window's own; this one must not come back.
  await expect.poll(() => demo.openLogins().recorder).toBe(1);
  await expect.poll(() => listLoaded(other)).toEqual(['North Gate']);
  expect(await page.evaluate(`${CHOICES}.enabled`)).toEqual([]);

  const inNewTab = (shown: Page) => shown.getByRole('radio', { name: 'Open in a new tab' });
  for (const shown of [page, other]) {
    await openConfigPage(shown, 'pageClient');
    expect(await inNewTab(shown).isChecked()).toBe(false);
  }
  await inNewTab(page).check();
  // The setting reaches the other window's open page without a reload.
  await expect.poll(() => inNewTab(other).isChecked()).toBe(true);
});

test('a vault that opens late costs no log-in, whatever is typed meanwhile', async () => {
  const { page } = await openClient({ recorders: ['northGate', 'northGate'] });
  const { 'North Gate': first = '', 'North Gate 2': second = '' } = await listIds(page);
  await askForPassword(page, first);
  await typeLogin(page, 'operator', 'pä ss&1');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  // The reload must wait for this, or the log-in might not be kept yet.
  await expect.poll(() => page.evaluate(COUNT_KEPT)).toBe(1);

  // Opening the vault yields a request that never reports anything, while other databases open as
  // usual. It has the right prototype, so it passes for a real one. `bind` is needed because
  // `open` fails without its database factory as `this`.
  await page.addInitScript(`
    const open = indexedDB.open.bind(indexedDB);
    const silence = Object.create(IDBOpenDBRequest.prototype, { addEventListener: { value() {} } });
    indexedDB.open = (name, ...others) =>
      name === 'systemTokens' && !globalThis.isVaultThere ? silence : open(name, ...others);
  `);
  await page.reload();
  await listIds(page);
  await askForPassword(page, second);
  await typeLogin(page, 'operator', 'pä ss&1');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate 2']);
  const both = ['North Gate', 'North Gate 2'];
  // The vault answers from now on. The first log-in has to be fetched from it and the second
  // added, so a count of 2 shows that neither replaced the other.
  await page.evaluate('isVaultThere = true');
  await expect.poll(() => listLoaded(page)).toEqual(both);
  await expect.poll(() => page.evaluate(COUNT_KEPT)).toBe(2);

  await page.reload(); // the vault is silent again, and stays so until this visit is over
  await listIds(page);
  // Choices are written while the page can't read the vault, which must not cost the log-ins kept
  // there.
  await publish(page, 'updateLocalStorage', await page.evaluate(CHOICES));
  // A new page of the same context shares the storage but not the init script, so its vault opens.
  const later = await page.context().newPage();
  await later.goto(page.url());
  await expect.poll(() => listLoaded(later)).toEqual(both);
});

test('the choices of an earlier version lead to live video of what had not been logged out, and are stored anew', async () => {
  const { page } = await openClient({ recorders: ['depot', 'warehouse', 'northGate'] });
  const ids = await listIds(page);
  // This form has `loggedOut` and no `enabled`. Warehouse is excluded by it, and North Gate has no
  // token to log in with, which leaves the depot.
  await storeChoices(page, { loggedOut: [ids.Warehouse], token: [] });
  await page.reload();
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
  expect(await page.evaluate(`${CHOICES}.enabled`)).toEqual([ids['Harbour Depot']]);
  await page.locator('#live[aria-pressed=true]').waitFor();
  const stored = await page.evaluate<string>(`localStorage.getItem('updateLocalStorage')`);
  // The stored text is a list of the message's arguments, here one. `loggedOut` must be gone from
  // it.
  expect(JSON.parse(stored)).toEqual([expect.not.objectContaining({ loggedOut: expect.anything() })]);
});

test("the web service's defaults hold until the user has settings of their own", async () => {
  const { page } = await openClient({
    // The text "1" has to arrive as `true`, also beside a default whose path leads through
    // `__proto__`.
    prepare: (demo) => demo.setPageDefaults({ 'quickReplay.newTab': '1', 'videoPanel.__proto__.x': '1' }),
  });
  // The first polls may come before there is a controller, hence the question mark.
  const readNewTab = () => page.evaluate(`KZ.controller?.state.localStorageInfo.settings.quickReplay.newTab`);
  await expect.poll(readNewTab).toBe(true);
  // An explicit `false` has to win over the default; it must not pass for a missing value.
  await storeChoices(page, { settings: { quickReplay: { newTab: false } } });
  await page.reload();
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  expect(await readNewTab()).toBe(false);
});

test('a column that comes from a larger window takes no more than half of this one', async () => {
  const { page } = await openClient({ browser: { viewport: { width: 1000, height: 700 } } });
  await page.evaluate(`localStorage.setItem('leftNavSizeChange', '[900]')`);
  await page.reload();
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  // Half of 1000, although 900 was stored.
  expect((await page.locator('#Left').boundingBox())?.width).toBe(500);
});

/**
 * "[377]" is a column 377 wide, "[0,377]" a hidden one that remembers its width.
 */
const readColumn = (page: Page) => page.evaluate(`localStorage.getItem('leftNavSizeChange')`);

test('a column that was hidden comes back as wide as it was, also after a reload', async () => {
  const { page } = await openClient({ recorders: ['depot'] });
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.evaluate(`localStorage.setItem('leftNavSizeChange', '[377]')`);
  const column = page.locator('#Left');
  const button = page.locator('#hideShowNav');
  const live = page.locator('#live[aria-pressed=true]');
  const open = async () => {
    await page.reload();
    await live.waitFor();
  };
  // Live video shows that the choice of the depot has taken effect, before the first reload relies
  // on it.
  await live.waitFor();
  await open();
  await button.click();
  await expect.poll(() => readColumn(page)).toBe('[0,377]');
  // Two visits, because the first could store the hidden column without its width, and only the
  // second would show that.
  for (const _visit of ['first', 'second']) {
    await open();
    expect(await column.isVisible()).toBe(false);
  }
  await button.click();
  expect((await column.boundingBox())?.width).toBe(377);
  await expect.poll(() => readColumn(page)).toBe('[377]');
});

test('a column that the user has hidden stays so after the list of systems has stood in for live video', async () => {
  const { page, demo } = await openClient({ recorders: ['depot'] });
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.locator('#live[aria-pressed=true]').waitFor();
  await page.locator('#hideShowNav').click();
  await expect.poll(() => readColumn(page)).toMatch(/^\[0/);
  // With its only system gone, the page falls back to the list of systems after the reload. The
  // column is visible there, and that must not be stored as the user's wish.
  demo.removeRecorder(Number(id));
  await page.clock.install();
  await page.reload();
  await waitLong(page.locator('#configuration[aria-pressed=true]'));
  expect(await page.locator('#Left').isVisible()).toBe(true);
  demo.addRecorder('depot');
  await waitLong(page.locator('#live[aria-pressed=true]'));
  expect(await page.locator('#Left').isVisible()).toBe(false);
});
