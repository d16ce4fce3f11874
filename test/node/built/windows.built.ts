/** Uses the mobile client in two windows of one desktop browser. */
import type { Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import type { RecorderName } from '../../../demo/steering';
import { makeWitness, seeMoving, startNumberedDemo } from '../witness';
import { enableRecorders } from './addDemo';
import { answerInternet } from './answerInternet';
import { build } from './build';
import { HARD_WORLD } from './hardWorld';
import {
  button,
  enterAddress,
  KEEPER,
  type Login,
  logIn,
  OPERATOR,
  openPage,
  openSettings,
  saveLogin,
  title,
} from './user';

/**
 * An exact name, since Playwright otherwise takes any name that contains the text, in upper or
 * lower case.
 */
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });
/**
 * Looks for the state only in the list item that holds the recorder's button, so another recorder
 * in the same state cannot satisfy the wait.
 */
const waitForState = (page: Page, recorder: string, state: string) =>
  page
    .getByRole('listitem')
    .filter({ has: button(page, recorder) })
    .getByText(state, { exact: true })
    .waitFor();

/**
 * Leaves the view unsaved, so that the caller decides when each window saves.
 */
async function composeView(page: Page, name: string): Promise<void> {
  await openPage(page, 'Views');
  await button(page, 'Add View').click();
  await page.getByRole('textbox', { name: 'Name' }).fill(name);
}

/** Two windows of one browser, and a web service for both. */
async function openWindows(...recorders: RecorderName[]) {
  // The recorders named here come after the spread, and so win over what `HARD_WORLD` may say of
  // them.
  const demo = await startNumberedDemo({ ...HARD_WORLD, recorders, anyOrigin: true });
  // Pages of one context share `localStorage` and cookies, while each has a `sessionStorage` of
  // its own, just like two windows of one browser.
  const context = await build.browser.newContext({ locale: 'en-US', reducedMotion: 'reduce' });
  // Registered before the steps that can still fail, so that browser and demo end in any case.
  onTestFinished(async () => {
    await context.close();
    await demo.stop();
  });
  await answerInternet(context);
  await context.addInitScript(await makeWitness());
  return { demo, one: await context.newPage(), other: await context.newPage() };
}

/** The first window has added a web service that wants no log-in. */
async function openDepot() {
  const windows = await openWindows('depot');
  const { demo, one } = windows;
  await one.goto(build.address);
  await button(one, 'Decline').click();
  await enterAddress(one, demo.url);
  await button(one, 'LOGIN').click();
  await title(one, 'Servers').waitFor();
  await enableRecorders(one, 3); // two of them hang
  return windows;
}

test('what is set in one window holds in the other', async () => {
  const { demo, one, other } = await openWindows('northGate', 'boathouse');
  const crashes: string[] = [];
  for (const page of [one, other]) page.on('pageerror', ({ message }) => crashes.push(message));

  // This window is open before any web service is known, so it can come to “Servers” only through
  // what the first window does.
  await other.goto(build.address);
  await button(other, 'Decline').click();
  await one.goto(build.address);
  await enterAddress(one, demo.url);
  await logIn(one, OPERATOR);
  for (const page of [one, other]) await title(page, 'Servers').waitFor();
  for (const name of ['Boathouse', 'North Gate']) {
    await box(one, name).click();
    await waitForState(other, name, 'Connected');
  }
  // Two recorders, each with a log-in from both windows, make 4. Once both are disabled, none may
  // be left open.
  await expect.poll(() => demo.openLogins().recorder).toBe(4);

  await box(other, 'Boathouse').click();
  await waitForState(one, 'Boathouse', 'Disabled');
  await box(one, 'North Gate').click();
  await waitForState(other, 'North Gate', 'Disabled');
  await expect.poll(() => demo.openLogins().recorder).toBe(0);
  await box(other, 'North Gate').click();
  await waitForState(one, 'North Gate', 'Connected');
  // Enabling one recorder from the second window must not bring back the other one, which that
  // window had disabled itself.
  await waitForState(one, 'Boathouse', 'Disabled');

  // Both windows start their view before either saves, so neither has seen the other's when it
  // does.
  for (const [page, name] of [
    [one, 'One'],
    [other, 'Other'],
  ] as const)
    await composeView(page, name);
  // The clicks go out together: if a window stored its own list over the other's, one of the two
  // views would be missing after the reload.
  await Promise.all([one, other].map((page) => button(page, 'Save View').click()));
  for (const page of [one, other]) {
    await title(page, 'Live').waitFor();
    await page.reload();
    await openPage(page, 'Views');
    for (const name of ['One', 'Other']) await button(page, name).waitFor();
  }
  await openPage(one, 'Live');
  expect(crashes).toEqual([]);
});

test('“Back” takes away one thing after the other, also after a reload, and then leaves the application', async () => {
  const { one } = await openDepot();
  await openPage(one, 'Live');
  await openSettings(one, 'APPLICATION');
  await button(one, 'Reset All Data').click();
  const question = button(one, 'Yes');
  // Going back before the question shows would leave the page instead of closing the question.
  await question.waitFor();
  await one.goBack();
  await question.waitFor({ state: 'hidden' });
  for (const page of ['Configuration', 'Live']) {
    await one.goBack();
    await title(one, page).waitFor();
  }
  await one.goForward(); // which has no meaning here
  await one.reload();
  await openPage(one, 'Configuration');
  await one.goBack();
  await title(one, 'Live').waitFor();
  await one.goBack();
  // A new page begins at this address, so coming back to it shows that the application has left no
  // entries of its own in the history.
  await one.waitForURL('about:blank');
});

test('a recorder that somebody else has logged in to asks for the password at the next start', async () => {
  const { demo, one, other } = await openWindows('northGate', 'boathouse');
  await one.goto(build.address);
  await button(one, 'Decline').click();
  await enterAddress(one, demo.url);
  await logIn(one, OPERATOR);
  await box(one, 'North Gate').click();
  await waitForState(one, 'North Gate', 'Connected');
  // No address or log-in is entered here, as this window finds what the first one has stored.
  await other.goto(build.address);
  await openPage(other, 'Manage Servers', 'Servers');
  await waitForState(other, 'North Gate', 'Connected');

  const logInAs = async (login: Login) => {
    await button(one, 'North Gate').click();
    await button(one, 'Login').click();
    // Listens before saving, since the answer could otherwise arrive unnoticed.
    const answered = one.waitForResponse(
      (response) => response.url().includes('login.web') && response.request().method() === 'POST',
    );
    await saveLogin(one, 'North Gate', login);
    await answered; // until then, it is still connected as before
    await waitForState(one, 'North Gate', 'Connected');
  };
  const startAgain = async () => {
    await one.reload();
    // Either page may come first after a start.
    await title(one, 'Live').or(title(one, 'Servers')).waitFor();
    await openPage(one, 'Manage Servers', 'Servers');
  };
  await logInAs(KEEPER);
  await box(other, 'Boathouse').click(); // which stores all recorders anew, from where the first log-in goes on
  await waitForState(other, 'Boathouse', 'Connected');
  await startAgain();
  await waitForState(one, 'Boathouse', 'Connected');
  await waitForState(one, 'North Gate', 'Login Required');
  // The same user as in the second window again, so the next start goes through without a
  // question.
  await logInAs(OPERATOR);
  await startAgain();
  await waitForState(one, 'North Gate', 'Connected');
});

test('each window shows what it has shown before, also once the browser itself has started again', async () => {
  const { one, other } = await openDepot();
  await other.goto(build.address);
  // A `Map` keeps its order, so page, stored session and camera belong together by their index
  // further down.
  const shown = new Map([
    [one, 'Container Yard'],
    [other, 'Loading Dock'],
  ]);
  for (const [page, camera] of shown) {
    await openPage(page, 'Cameras');
    await button(page, camera).click();
    await seeMoving(page, camera);
  }

  const pages = [...shown.keys()];
  // Read before the pages close, because `sessionStorage` ends with its page.
  const kept = await Promise.all(
    pages.map((page) => page.evaluate<string>('JSON.stringify(sessionStorage)')),
  );
  await Promise.all(pages.map((page) => page.close({ runBeforeUnload: true })));
  for (const [index, camera] of [...shown.values()].entries()) {
    const page = await one.context().newPage();
    // Puts the session back before the application's own scripts run, as a browser does that
    // restores its windows. The JSON text stands in the script as an object literal.
    await page.addInitScript(`Object.assign(sessionStorage, ${kept[index]})`);
    await page.goto(build.address);
    await seeMoving(page, camera);
  }
});

test('a display is found again after one of its windows has closed', async () => {
  const { demo, one, other } = await openDepot();
  await openSettings(one, 'VIDEO PUSH');
  await one.getByRole('switch', { name: 'Receive Display' }).click();
  await one.getByLabel('Display Name', { exact: true }).fill('Wall');
  await button(one, 'OK').click();

  const countRequests = () => demo.requests('videopush.web').filter(({ method }) => method === 'POST').length;
  // Polls for the exact number, so one request too many fails as well once it has been counted.
  const waitForRequests = (count: number) => expect.poll(countRequests, { timeout: 30_000 }).toBe(count);
  await waitForRequests(1);
  const told = other.waitForResponse(/videopush\.web$/);
  await other.goto(build.address);
  // Waits for the whole answer, so that the window has heard of the display before it closes.
  await (await told).finished();
  await title(other, 'Live').waitFor();
  await other.close({ runBeforeUnload: true });
  // The first window makes request 1, the second one adds 2 on opening and 3 on closing, and the
  // first one's renewal is 4.
  await waitForRequests(4); // it has withdrawn the display, and the other one has told it anew
  // A single name over all displays: the renewal has neither lost the display nor doubled it.
  expect(demo.displays().flatMap(({ names }) => Object.values(names))).toEqual(['Wall']);
});
