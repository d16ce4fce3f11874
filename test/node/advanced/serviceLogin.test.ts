/*
 * Follows the log-in to the web service itself as it ends, is renewed or is given up, in one
 * window and across several. A test opens the client, mostly through openLoggedIn, and then steers
 * the demo service: it ends sessions, replaces answers, or holds them to look at what happens in
 * between. Tabs from openTab share the cookies and storage of one browser context, which is how a
 * log-in or log-out in one reaches another. A mark on the global object is lost when a page loads
 * anew, so it tells a page that stayed from one that was replaced. Requests are forgotten just
 * before a step whose own requests are to be counted.
 */
import type { Locator, Page } from 'playwright';
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import type { DemoOptions } from '../../../demo/steering';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type ClientOptions, openClient } from './openClient';
import { STORED } from './stored';
import {
  askForPassword,
  configuration,
  listIds,
  listLoaded,
  openConfigPage,
  publish,
  typeLogin,
} from './systems';

/** One camera of the depot, live. */
const yard = `#${writeCameraAddress('2', [cameraIds.yard])}`;

const panel = (page: Page) => page.getByRole('group', { name: 'Panel 1, Container Yard' });
/**
 * This field stands for the whole log-in page: once it is there, the client has given way to the
 * form.
 */
const form = (page: Page) => page.getByLabel('Username');

async function fillForm(page: Page, username: string, password: string) {
  await form(page).fill(username);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button', { name: 'Log In' }).click();
}

/** Logs in to the web service itself, on the page that it serves for that. */
async function logIn(page: Page, username = 'operator') {
  // The password holds a letter beyond ASCII, a space and an ampersand, so a form that encoded it
  // wrongly would not get in.
  await fillForm(page, username, 'pä ss&1');
  await listIds(page);
}

/** Opens the client behind such a log-in, with its first visit made. */
async function openLoggedIn(options: ClientOptions = {}) {
  // The options come last and so replace the defaults: a test that passes recorders: ['northGate']
  // gets that one instead of the depot, not both.
  const client = await openClient({ serviceLogin: 'qdm', recorders: ['depot'], address: yard, ...options });
  await logIn(client.page);
  return client;
}

/** Marks a page, so that a test can tell whether it is still the same or has been loaded anew. */
const mark = (page: Page) => page.evaluate('globalThis.isMarked = true');
/**
 * On a page loaded anew the global is undefined, and the strict comparison turns that into a plain
 * false.
 */
const isMarked = (page: Page) => page.evaluate('globalThis.isMarked === true');

test('a log-in that has ended leads to the next one, and from there back to the same screen', async () => {
  const { page, demo } = await openLoggedIn();
  const comeBack = async (lastShown: Locator) => {
    await form(page).waitFor();
    // The fragment is read while the form is still shown, so the address of the log-in page must
    // already carry the screen to return to.
    const screen = new URL(page.url()).hash;
    await logIn(page);
    await lastShown.waitFor();
    expect(new URL(page.url()).hash).toBe(screen);
  };
  await panel(page).waitFor();
  demo.endSessions(); // live video hears of it by itself
  await comeBack(panel(page));

  await panel(page).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Search This Camera' }).click();
  // Asking for the checked item shows that the choice of camera has come back, and not merely the
  // tree.
  const searched = page.getByRole('treeitem', { name: 'Container Yard', checked: true });
  await searched.waitFor();
  demo.endSessions(); // and so does a search
  await comeBack(searched);
});

test.each<{ who: string; login: DemoOptions['serviceLogin']; path: string }>([
  { who: 'a recorder', login: 'qdm', path: urls.status },
  { who: 'a proxy that restarts', login: 'qdm', path: '*' },
  { who: 'a web service without such a log-in', login: 'none', path: urls.status },
])('$who that wants a log-in leads nobody away', async ({ login, path }) => {
  const client = await openClient({ serviceLogin: login, recorders: ['depot'], address: yard });
  const { page, demo } = client;
  if (login !== 'none') await logIn(page);
  await panel(page).waitFor();
  await mark(page);
  demo.forgetRequests();
  demo.answer(path, { status: 401 });
  await expect.poll(() => demo.requests(urls.auth).length).toBe(1);
  // Only the row of the recorder gets here. There the client also asks for its own page once,
  // after urls.auth; the other two rows wait for the request to urls.auth alone.
  if (path !== '*' && login !== 'none') await expect.poll(() => demo.requests(pages.advanced).length).toBe(1);
  demo.release(path);
  // The count is taken after the release. If it is 7, an eighth status request has to follow,
  // which shows that the client carries on.
  const { length } = demo.requests(urls.status);
  await expect.poll(() => demo.requests(urls.status).length).toBeGreaterThan(length);
  expect(await isMarked(page)).toBe(true);
});

// The constant assertion keeps "none" and "qdm" as literal types, which the serviceLogin option
// needs; plain strings would not fit it.
test.each([
  { where: 'beside the page', Location: './', login: 'none' },
  { where: 'at another origin', Location: 'http://login.example.test/', login: 'qdm' },
] as const)('a proxy that wants a new log-in, $where, gets it once the user agrees', async (proxy) => {
  const { page, demo } = await openClient({
    serviceLogin: proxy.login,
    recorders: ['depot'],
    address: yard,
  });
  if (proxy.login !== 'none') await logIn(page);
  await panel(page).waitFor();
  await mark(page);
  demo.answer('*', { status: 302, headers: { Location: proxy.Location }, isFromProxy: true });
  await page.getByText('Your log-in has ended.').waitFor();
  // The question alone must not reload the page: the mark is still there now and goes only after
  // the button is pressed.
  expect(await isMarked(page)).toBe(true);
  await page.getByRole('alertdialog').getByRole('button', { name: 'Log In' }).click();
  await expect.poll(() => isMarked(page)).toBe(false);
});

test('a window that nobody sees waits, and goes on by itself once the user has logged in in another one', async () => {
  const { page, demo, openTab } = await openLoggedIn();
  const hidden = await openTab(yard);
  await panel(hidden).waitFor();
  await mark(hidden);
  // Shadows document.hidden with a property of the document's own and sends the event by hand. It
  // is configurable because the second call, which shows the window again, has to define it once
  // more.
  const show = (isHidden: boolean) =>
    hidden.evaluate(`
      Object.defineProperty(document, 'hidden', { configurable: true, value: ${isHidden} });
      document.dispatchEvent(new Event('visibilitychange'));
    `);
  await show(true);
  demo.endSessions();
  await logIn(page);
  await show(false);
  demo.forgetRequests();
  await expect.poll(() => demo.requests(urls.status).length).toBeGreaterThan(1);
  // The mark proves that the window neither went to the form nor loaded anew, although its session
  // ended while it was hidden.
  expect(await isMarked(hidden)).toBe(true);
  expect(await panel(hidden).isVisible()).toBe(true);
});

test('who has something unsaved is asked first, and can log in elsewhere and save it', async () => {
  const { page, demo, openTab } = await openLoggedIn({ address: configuration });
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
  await openConfigPage(page, 'pageSystem', id);
  const name = page.locator('.systemName');
  await name.fill('Old Harbour');
  // The session ends between typing and applying, so it is the attempt to save that meets the
  // missing log-in.
  demo.endSessions();
  const apply = page.getByRole('button', { name: 'Apply' });
  await apply.click();
  await page.getByText('Your log-in has ended.').waitFor();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
  // The new tab is led to the form, and the session it gains there counts for the first tab too,
  // since both share their cookies.
  const other = await openTab();
  await logIn(other);
  await page.getByRole('button', { name: 'OK' }).click(); // the change has failed
  await apply.click();
  // A single entry means that the first attempt changed nothing at the service and the second one
  // went through.
  await expect.poll(() => demo.changes().map(({ kind }) => kind)).toEqual(['system']);
  expect(await name.inputValue()).toBe('Old Harbour');
});

async function connectNorthGate(page: Page) {
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', 'pä ss&1');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
}

/** The log-ins to systems that the next start would use. */
const listTokens = (page: Page) => page.evaluate('KZ.controller.state.localStorageInfo.token');

/**
 * Only chooses the menu item and waits for nothing, because several tests look at what happens
 * before the log-out is done, or when it fails.
 */
async function logOut(page: Page) {
  await page.locator('#authButton').click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
}

test('a window that sleeps through a log-out leaves the next user their log-in and their settings', async () => {
  const { page, demo, openTab } = await openLoggedIn();
  const sleeping = await openTab(yard);
  await panel(sleeping).waitFor();
  await mark(sleeping);
  // The hold must be in place before the request below, or that would return at once and the
  // window would not sleep.
  demo.hold(urls.addresses);
  // A synchronous request blocks the script of the tab until it is answered, so the tab can react
  // to nothing meanwhile. The promise is not awaited here, as it settles only after the release
  // further down.
  const sleep = sleeping.evaluate(`(() => {
    const request = new XMLHttpRequest();
    request.open('GET', '${urls.addresses}', false);
    request.send();
  })()`);
  await logOut(page);
  await logIn(page);
  await panel(page).waitFor();
  const choices = () => page.evaluate(`localStorage.getItem('updateLocalStorage')`);
  // The settings of the new log-in have to be stored before the other window wakes; otherwise
  // there would be nothing yet that it could wrongly clear.
  await expect.poll(choices).toContain('"enabled":["2"]');

  demo.release(urls.addresses);
  await sleep;
  await expect.poll(() => isMarked(sleeping)).toBe(false);
  await panel(sleeping).waitFor();
  // The one open log-in is that of the next user: the window that woke up has loaded anew without
  // logging them out.
  expect(demo.openLogins().service).toBe(1);
  expect(await choices()).toContain('"enabled":["2"]');
});

test('a log-out takes the log along', async () => {
  const { page } = await openLoggedIn();
  // The store is created only if the database is new, so this works whether or not the client has
  // already made it. Resolving on completion of the transaction ensures that the record can be
  // read afterwards.
  await page.evaluate(`new Promise((resolve) => {
    const request = indexedDB.open('advancedLog', 1);
    request.onupgradeneeded = () => request.result.createObjectStore('records', { autoIncrement: true });
    request.onsuccess = () => {
      const transaction = request.result.transaction('records', 'readwrite');
      transaction.objectStore('records').add({ values: ['what the last user did'] });
      transaction.oncomplete = resolve;
    };
  })`);
  // Shows that the record can be found at all, without which its absence after the log-out would
  // prove nothing.
  expect(await page.evaluate(STORED)).toContain('what the last user did');
  await logOut(page);
  await form(page).waitFor();
  expect(await page.evaluate(STORED)).not.toContain('what the last user did');
});

test('a window that is just starting goes along with a log-out', async () => {
  const { page, demo, openTab } = await openLoggedIn();
  demo.hold(urls.authLogout);
  await logOut(page);
  const logouts = () => demo.requests(urls.authLogout).length;
  await expect.poll(logouts).toBe(1); // the other windows are asked first whether anything is unsaved there
  // With the first request forgotten, the next count of 1 belongs to the window that starts while
  // the log-out is still held.
  demo.forgetRequests();
  const starting = await openTab(yard);
  await expect.poll(logouts).toBe(1);
  demo.release(urls.authLogout);
  for (const left of [page, starting]) await form(left).waitFor();
  // The starting window went to the form without first asking for the systems.
  expect(demo.requests(urls.getServerList)).toEqual([]);
});

test('a log-out in a dead spot is told to be none yet, and comes before all else once the network is there', async () => {
  const { page, demo, openTab } = await openLoggedIn();
  const other = await openTab(yard);
  for (const shown of [page, other]) await panel(shown).waitFor();
  // This entry is not the client's own, and it has to be the only one left at the end.
  await page.evaluate(`localStorage.setItem('settings', 'those of the mobile client')`);
  // Being offline applies to the whole browser context, so both windows lose the network, and both
  // get it back further down.
  await page.context().setOffline(true);
  await logOut(page);
  for (const left of [page, other]) {
    await left.getByText('You are not logged out yet').waitFor();
    expect(await panel(left).isVisible()).toBe(false);
  }
  expect(demo.openLogins().service).toBe(1);
  // Leaves the client, so that this window later starts afresh with the log-out still to be made.
  await other.goto('about:blank');

  demo.hold(urls.authLogout); // else the first window may be done before the other one has started
  demo.forgetRequests();
  await other.context().setOffline(false);
  await other.goto(`${demo.url}${pages.advanced}${yard}`);
  // One request comes from the window that stayed open and one from the window that has just
  // started.
  await expect.poll(() => demo.requests(urls.authLogout).length).toBe(2);
  demo.release(urls.authLogout);
  for (const left of [page, other]) await form(left).waitFor();
  expect(demo.openLogins().service).toBe(0);
  expect(demo.requests(urls.getServerList)).toEqual([]);
  await expect.poll(() => other.evaluate('Object.keys(localStorage)')).toEqual(['settings']);
});

test.each([
  { answer: 'refuses it', told: { status: 500 } },
  { answer: 'says nothing that can be read', told: { body: 'Bye' } },
])(
  'a log-out ends with the answer of a web service that $answer, and the next user is another one',
  async ({ told }) => {
    const { page, demo } = await openLoggedIn({ recorders: ['northGate'], address: configuration });
    await mark(page);
    demo.answer(urls.authLogout, told);
    await logOut(page);
    await expect.poll(() => isMarked(page)).toBe(false);
    // A log-in to a system is stored first, so that there is something the next user could
    // inherit.
    await connectNorthGate(page);

    // Dropping the cookies ends the session without another log-out, so the next user arrives with
    // no such step to clear up before them.
    await page.context().clearCookies();
    await page.reload();
    await fillForm(page, 'nightwatch', 'low tide 4');
    await listIds(page);
    expect(await listTokens(page)).toEqual([]);
  },
);

test('a log-out is still to be made when only a proxy has answered', async () => {
  const { page, demo } = await openLoggedIn();
  await panel(page).waitFor();
  // Here every request gets the error. A 500 for the log-out request alone counts as an answer in
  // the test above, while this leaves the log-out pending.
  demo.answer('*', { status: 502 });
  await logOut(page);
  await page.getByText('You are not logged out yet').waitFor();
  // Nobody clicks again: once the service can be reached, the client makes the log-out by itself.
  demo.release('*');
  await form(page).waitFor();
  expect(demo.openLogins().service).toBe(0);
});

test('a log-out asks first about what is unsaved in another window', async () => {
  const { page, demo, openTab } = await openLoggedIn();
  await panel(page).waitFor();
  const other = await openTab(configuration);
  const { 'Harbour Depot': id } = await listIds(other);
  await expect.poll(() => listLoaded(other)).toEqual(['Harbour Depot']);
  await openConfigPage(other, 'pageSystem', id);
  await other.locator('.systemName').fill('Old Harbour');
  const question = page.getByRole('alertdialog');
  await logOut(page);
  await question.getByText('You have unsaved changes in another window. Continue?').waitFor();
  await question.getByRole('button', { name: 'No' }).click();
  // After "No" the session is still open and the typed name still stands, so the question came
  // before anything was given up.
  expect(demo.openLogins().service).toBe(1);
  expect(await other.locator('.systemName').inputValue()).toBe('Old Harbour');

  await logOut(page);
  await question.getByRole('button', { name: 'Yes' }).click();
  for (const left of [page, other]) await form(left).waitFor();
});

test('the same user keeps their log-ins to systems, however they write their name, and whoever was refused', async () => {
  const { page, demo, openTab } = await openLoggedIn({
    recorders: ['northGate'],
    address: configuration,
  });
  await connectNorthGate(page);
  const other = await openTab();
  // The log-in page is opened by its own address, since this tab is still logged in and would not
  // be led there.
  await other.goto(demo.url + urls.login);
  await fillForm(other, 'nightwatch', 'wrong');
  await other.getByText('Login failed.').waitFor();
  // The reload makes the client start from what is stored, which the refused attempt of another
  // user must have left alone.
  await page.reload();
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);

  demo.endSessions();
  await page.reload();
  // The name differs from the first log-in only in its capital letter and must count as the same
  // user.
  await logIn(page, 'Operator');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
});

test('a window hears of somebody else also when their log-in has led to a page that is not the client', async () => {
  const { page, demo, openTab } = await openLoggedIn({ recorders: ['northGate'], address: configuration });
  await connectNorthGate(page);
  await mark(page);
  await page.context().clearCookies();
  await page.getByText('Your log-in has ended.').waitFor();

  const other = await openTab();
  // After the log-in this tab gets a page without the client's scripts, so no client there can
  // tell the first window about the new user.
  demo.answer(pages.advanced, { body: 'Another page' });
  await fillForm(other, 'nightwatch', 'low tide 4');
  await other.getByText('Another page').waitFor();
  // Released so that the first window gets the client again when it loads anew.
  demo.release(pages.advanced);
  await expect.poll(() => isMarked(page)).toBe(false);
  await listIds(page);
  expect(await listTokens(page)).toEqual([]);
});

test('a log-in that a proxy has answered takes nothing from whoever waits for the web service', async () => {
  const { page, demo, openTab } = await openLoggedIn({ recorders: ['northGate'], address: configuration });
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', 'pä ss&1');
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  await mark(page);
  demo.endSessions();
  const question = page.getByText('Your log-in has ended.');
  await question.waitFor();

  const other = await openTab();
  await form(other).waitFor();
  // Set only now, because the form itself had to come from the service; the log-in sent next is
  // answered with the error instead.
  demo.answer('*', { status: 502 });
  await fillForm(other, 'nightwatch', 'low tide 4');
  demo.forgetRequests();
  // More than one request shows that the check of the log-in was repeated while the errors lasted,
  // so they had their chance to do harm.
  await expect.poll(() => demo.requests(urls.auth).length).toBeGreaterThan(1);
  demo.release('*');
  await other.goto(demo.url + pages.advanced);
  // This is the same user as at the start, so the waiting window may go on with its system still
  // loaded.
  await logIn(other);
  await question.waitFor({ state: 'hidden' });
  expect(await isMarked(page)).toBe(true);
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
});
