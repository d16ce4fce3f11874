/**
 * What a phone does around the application: it falls asleep, keeps passwords or loses them, is set up from another one, and
 * has a web view that gives up.
 */
import type { Page } from 'playwright';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { seeMoving } from '../witness';
import { addDemo } from './addDemo';
import { build } from './build';
import { Device, type Traits } from './Device';
import { refuseFailedScripts } from './refuseFailedScripts';
import { Site } from './Site';
import { button, enterAddress, logIn, OPERATOR, openPage, openSettings, saveLogin, title } from './user';

/** Milliseconds after which the live page is left alone, and what a busy machine takes besides. */
const INACTIVITY = { timeout: 60_000 + 60_000 };

/** For all else, also in milliseconds. */
const PATIENCE = { timeout: 30_000 };

/**
 * One site serves all tests below that add a server by hand. It starts once, before any test runs,
 * and stops after the last. Each of these tests begins with a device of its own.
 */
const site = await Site.start({ recorder: OPERATOR });
afterAll(() => site.demo.stop());

test('the screen stays awake while video plays, and video that nobody watches stops', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  // Asks the page anew on each call, so that `expect.poll` can repeat it until the answer changes.
  const isAwake = () => page.evaluate('device.phone.isKeptAwake');
  await openSettings(page, 'SYSTEM');
  await button(page, 'Prevent Sleep').click();
  await page.getByRole('radio', { name: 'When playing video' }).click();
  await page.getByRole('switch', { name: 'Disconnect Live Streams' }).click();
  // The setting is made, but no video plays yet. Without this check, a phone that is kept awake
  // all the time would pass the next one.
  expect(await isAwake()).toBe(false);

  await button(page, 'Back').click();
  await openPage(page, 'Live');
  await seeMoving(page, 'Loading Dock');
  await expect.poll(isAwake, PATIENCE).toBe(true);
  await page.getByText('Live streams have disconnected due to inactivity.').waitFor(INACTIVITY);
  await expect.poll(isAwake, PATIENCE).toBe(false);
  // The message and the sleeping screen only tell what the client shows. This asks the demo
  // whether the streams have really ended.
  await expect.poll(() => demo.openStreams(), PATIENCE).toBe(0);

  // The tap goes to a point of the screen, not to a control. The video must come back from it
  // without the page being opened again.
  await page.touchscreen.tap(200, 700);
  await seeMoving(page, 'Loading Dock');
  await expect.poll(isAwake, PATIENCE).toBe(true);
  expect(device.crashes).toEqual([]);
});

/**
 * Closes the page through `onTestFinished`, so it has to be called while a test runs. A test may
 * start several phones, and each is closed with it.
 */
async function startPhone(traits?: Traits): Promise<Device> {
  const device = await Device.start(build, traits);
  onTestFinished(() => device.page.close());
  return device;
}

test('a journey touches the phone where it clicks', async () => {
  const { page } = await startPhone();
  // Not awaited yet: the promise settles with the first `pointerdown`, which the click below
  // brings about. To await it here would wait forever, and to ask only after the click would miss
  // the event.
  const hand = page.evaluate(
    "new Promise((tell) => addEventListener('pointerdown', ({ pointerType }) => tell(pointerType)))",
  );
  await page.getByLabel('Address', { exact: true }).click();
  expect(await hand).toBe('touch');
});

/**
 * Expects the form for an address to be on the screen. It returns once the list of servers is
 * open, whether or not the recorder has connected by then, since some callers expect another
 * outcome.
 */
async function addSite({ page }: Device): Promise<void> {
  await enterAddress(page, site.address);
  await logIn(page, OPERATOR);
  await title(page, 'Servers').waitFor();
}

/**
 * The state must match as a whole: without `exact`, "Connected" would also be found within
 * "Disconnected". Without a `timeout`, that of Playwright holds.
 */
const seeState = (page: Page, state: string, timeout?: number) =>
  page
    .getByRole('listitem')
    .filter({ hasText: 'North Gate' })
    .getByText(state, { exact: true })
    .waitFor({ timeout });

test.each([
  {
    what: 'opens five seconds late',
    // Reckoned from the first question, since the application waits for as long as it does from then on.
    vault: '{ let opened; return () => (opened ??= new Promise((open) => setTimeout(open, 5000))); }',
  },
  {
    what: 'fails once',
    vault: "{ let tries = 0; return async () => { if (++tries === 1) throw new Error('Busy'); }; }",
  },
])('a vault that $what costs no password', async ({ vault }) => {
  // The password is saved while the vault still works. Only the load that follows meets the bad
  // vault, so a server that asks for a log-in then would have lost what was stored.
  const device = await startPhone();
  const { page } = device;
  await device.loadAfresh();
  await addSite(device);
  await seeState(page, 'Connected');
  // An init script runs before those of the page, from the next load on. The outer function is
  // called once per load, so `opened` or `tries` is shared by all calls to the vault: with
  // `tries`, the first call makes it 1 and throws, the second makes it 2 and succeeds.
  await page.addInitScript(`device.phone.onVault = (() => ${vault})();`);
  await device.load();
  await button(page, 'Menu').click();
  await button(page, 'Manage Servers').click();
  await seeState(page, 'Connected');
  expect(device.crashes).toEqual([]);
});

test.each([
  {
    what: 'whose vault refuses to write',
    // The handler is set in the running page and not by an init script, so it is gone after
    // `device.load()`. The vault then answers as usual, but holds no password, because only "put"
    // was refused.
    async arrange() {
      const device = await startPhone();
      await device.loadAfresh();
      await device.page.evaluate(
        "device.phone.onVault = async (wish) => { if (wish === 'put') throw new Error('Full'); }",
      );
      await addSite(device);
      await device.page.getByText('This device does not give access to the saved passwords.').waitFor();
      await device.load();
      return device;
    },
  },
  {
    what: 'that was set up from the system backup of another one',
    // The copy is made after the first phone has saved its log-in, and while its page is still
    // open. What the test then checks is that the site came along and the password didn't.
    async arrange() {
      const other = await startPhone();
      await other.loadAfresh();
      await addSite(other);
      return startPhone({ copyOf: other });
    },
  },
])('a phone $what knows the site, and asks for its password', async ({ arrange }) => {
  const device = await arrange();
  const { page } = device;
  await seeState(page, 'Login Required');
  await button(page, 'North Gate').click();
  await button(page, 'Login').click();
  // The log-in is typed once more and must lead to a connection, so the entry that came without a
  // password is still of use.
  await saveLogin(page, 'North Gate', OPERATOR);
  await page.getByText('Connected', { exact: true }).waitFor();
  expect(device.crashes).toEqual([]);
});

test('a page whose files all fail once opens all the same, in web views that never ask for a script again', async () => {
  const device = await startPhone();
  const { page } = device;
  await device.loadAfresh();
  await addSite(device);
  // Has to come before the route below. Playwright asks the route that was added last first, and
  // `fallback` hands the request on to the earlier one, so both get their say.
  await refuseFailedScripts(page);
  // An address is noted as it fails, and let through from then on: each one fails exactly once.
  const failed = new Set<string>();
  await page.route('**/assets/*.{js,css}', (route) => {
    const url = route.request().url();
    // Each script is fetched before it is asked for as one. That of a part which was loading already must not fail now.
    if (failed.has(url) || route.request().resourceType() === 'script') return route.fallback();
    failed.add(url);
    return route.abort();
  });
  await openPage(page, 'Doors');
  const parts = ['DoorsPage', '.css'].map((name) => expect.stringContaining(name));
  // Shows that the script of the page and a style sheet were really cut. Otherwise the test would
  // also pass if the pattern matched nothing.
  expect([...failed]).toEqual(expect.arrayContaining(parts));
});

test.each([
  { files: 'main script', pattern: '**/assets/main-*.js' },
  { files: 'application', pattern: '**/assets/application-*.js' },
])('a start whose $files failed to come is repeated by itself', async ({ pattern }) => {
  const device = await startPhone();
  const { page } = device;
  await refuseFailedScripts(page);
  // The route is spent after two requests, so the third gets through. A script that was cut is
  // also noted by `refuseFailedScripts`, which forgets it only when the page itself is loaded
  // anew.
  await page.route(pattern, (route) => route.abort(), { times: 2 });
  await device.loadAfresh();
  await title(page, 'Get Started').waitFor();
});

test('a start that is about to be repeated, but succeeds after all, keeps what the user types', async () => {
  const device = await startPhone();
  const { page } = device;
  // While this is true, the application can't be had as a script, though other kinds of request
  // for the same file pass.
  let isCut = true;
  await page.route('**/assets/application-*.js', (route) =>
    isCut && route.request().resourceType() === 'script' ? route.abort() : route.fallback(),
  );
  // The first load of the page is a navigation and passes. A `fetch` of the same address is the
  // client asking whether a reload would succeed: it is refused, so that no reload comes of it
  // yet.
  await page.route(device.address, (route) => {
    if (route.request().resourceType() !== 'fetch') return route.fallback();
    isCut = false; // the application comes before the page is asked for again
    return route.abort();
  });
  await device.loadAfresh();
  // From here on the page can be fetched again. The mark is set before that answer arrives and
  // would vanish with a reload, so finding it at the end proves that what was typed in between
  // stayed in the same page.
  await page.unroute(device.address);
  await page.evaluate('window.isStillThere = true');
  await page.waitForResponse(device.address);
  await addSite(device);
  expect(await page.evaluate('window.isStillThere')).toBe(true);
});

test.each(['index.html', 'advanced.html'])(
  '%s gets its styles also where they fail at first',
  async (file) => {
    const page = await build.browser.newPage();
    onTestFinished(() => page.close());
    // Two requests for the style sheets are cut, and later ones pass. Each file is opened in a new
    // page, so the count starts again.
    await page.route('**/{main,advanced}-*.css', (route) => route.abort(), { times: 2 });
    await page.goto(build.address + file);
    const getMargin = () => page.evaluate('getComputedStyle(document.body).margin');
    // A browser gives the body a margin of 8px by itself, and the styles set it to 0. The first
    // value therefore proves that they were missing, the second that they came later.
    expect(await getMargin()).toBe('8px');
    await expect.poll(getMargin, PATIENCE).toBe('0px');
  },
);

test('a client whose files have other names since an update offers to load itself anew', async () => {
  const device = await startPhone();
  const { page } = device;
  await device.loadAfresh();
  await addSite(device);
  await device.runOutOfRequests(); // what a new site needs loads by itself
  // An answer of 404 differs from a broken connection: the server is there, but no longer has the
  // file.
  await page.route('**/assets/*.js', (route) => route.fulfill({ status: 404 }));
  await button(page, 'Menu').click();
  await button(page, 'Doors').click();
  await page.getByText('perhaps since an update').waitFor();
  // Must come before the "Yes", since the page that is loaded anew needs its scripts from the same
  // addresses.
  await page.unroute('**/assets/*.js');
  await button(page, 'Yes').click();
  await title(page, 'Live').waitFor();
  await openPage(page, 'Doors');
});
