/*
 * Drives the web service's own pages in a real browser against the demo service. A test opens its
 * page with openService, mostly logs in with logIn, and then compares what the browser shows with
 * the sessions, log-ins and requests that the demo has counted. The check that openPage leaves
 * behind also fails a test for errors which the page did not catch.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoOptions } from '../../demo/steering';
import { startService } from '../../demo/testing/startService';
import { logoutNoteOf } from '../../www/scripts/api-v2/head/loginNotes';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { bundleScript } from './bundleScript';
import { openPage } from './openPages';

/**
 * The path is joined to the demo's address as it stands, so it takes no leading slash, and an
 * empty one opens the front page. Given options win over the directory set here.
 */
async function openService(path: string, options: DemoOptions = {}) {
  const { service: demo } = await startService({ directory: 'video/', ...options });
  const page = await openPage(demo);
  await page.goto(demo.url + path);
  return { demo, page };
}

/**
 * Returns once Enter is pressed, without waiting for the answer; callers wait for a text or an
 * address themselves.
 */
const logIn = async (page: Page, username: string, password: string) => {
  await page.getByLabel('Username').fill(username);
  await page.getByLabel('Password').fill(password);
  await page.keyboard.press('Enter');
};

test('the front page leads to the picture of one camera, until the log-out', async () => {
  const { demo, page } = await openService('', { recorders: ['northGate', 'warehouse'] });
  const username = page.getByLabel('Username');
  await expect.poll(() => page.evaluate('document.activeElement.id')).toBe('u');
  await logIn(page, 'operator', 'x');
  await page.getByText('Login failed. Invalid username/password.').waitFor();
  await logIn(page, 'operator', 'pä ss&1');
  await page.getByRole('img', { name: 'Front door' }).waitFor();
  expect(demo.openSessions(1)).toBe(1);
  const frames = () => demo.requests(urls.legacyGetFrame).length;
  await expect.poll(frames).toBeGreaterThan(1); // the picture loads itself again

  await page.getByRole('button', { name: 'Log out' }).click();
  await page.waitForURL(demo.url);
  expect(demo.openSessions(1)).toBe(0);

  await page.getByLabel('System').selectOption('Warehouse');
  // Nothing is typed before the next click, so the form itself has to hold a user name.
  expect(await username.inputValue()).not.toBe('');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('heading', { name: 'Front door' }).waitFor();
  await page.goto(`${demo.url}${pages.refresh}?s=0x1f`); // a session that has ended
  await page.waitForURL(demo.url);
});

test.each([
  { width: 850, sheet: 'loginPage-smallScreen.css' },
  { width: 851, sheet: 'loginPage.css' },
])('a window of $width pixels has the front page in $sheet', async ({ width, sheet }) => {
  const { page } = await openService('');
  // Passing through a wide and a narrow window first makes the page change sheets, so the result
  // cannot just be left over from loading.
  for (const passing of [1400, 500, width]) await page.setViewportSize({ width: passing, height: 700 });
  await expect.poll(() => page.locator(`link[href$="/${sheet}"]`).count()).toBe(1);
});

test('a slow picture is waited for, and one that never comes is given up', async () => {
  const { demo, page } = await openService('');
  // Installed before the picture's page opens, so that its timers follow a clock which runFor can
  // push ahead.
  await page.clock.install();
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('img').waitFor();
  const frames = () => demo.requests(urls.legacyGetFrame);
  const waitFor = (count: number) => expect.poll(() => frames().length).toBe(count);

  demo.hold(urls.legacyGetFrame);
  await page.clock.runFor(3000);
  await waitFor(2);
  // Fifty seconds without an answer are still borne: giving up would show in `isGivenUp` below.
  // The silent request further down gets sixty more and is then replaced by a fifth.
  await page.clock.runFor(50_000);
  demo.release(urls.legacyGetFrame);
  await waitFor(3); // it was due long ago
  await expect.poll(() => frames().map(({ isGivenUp }) => isGivenUp)).toEqual([false, false, false]);

  demo.answerOne(urls.legacyGetFrame, { fault: 'silence' });
  await page.clock.runFor(3000);
  await waitFor(4);
  // The listener has to be there before the clock moves on, or the error would go uncounted.
  await page.evaluate("failures = 0; document.images[0].addEventListener('error', () => (failures += 1))");
  await page.clock.runFor(60_000);
  await waitFor(5);
  expect(await page.evaluate('failures')).toBe(1); // else the last picture would pass for the present
});

test('what stands behind the "#" of an address outlives a log-in, also a refused one', async () => {
  const { demo, page } = await openService('advanced.web?a=1#b=2', { serviceLogin: 'qdm' });
  const button = page.getByRole('button', { name: 'Log in' });
  expect(await button.isDisabled()).toBe(true);
  await logIn(page, 'operator', 'x');
  await page.getByText('Login failed. Invalid username/password.').waitFor();
  // After a reload, some browsers put back what the form held, with what stood behind the "#".
  await page.evaluate("document.querySelector('[name=path]').value += '#b=1'");
  // Running the script once more stands for the reload. The stale `#b=1` must not reach the
  // address that the log-in opens, which ends in `#b=2`.
  await page.addScriptTag({ url: 'scripts/servicePages/loginForm.js' });
  await logIn(page, ' operator ', 'pä ss&1'); // as it was pasted
  await page.waitForURL(`${demo.url}advanced.web?a=1#b=2`);
});

test('a log-in that the password manager has filled in is sent at once', async () => {
  const { demo, page } = await openService('advanced.web', { serviceLogin: 'qdm' });
  const habit = await bundleScript('test/inside/habits/passwordManager.ts');
  // An init script takes effect from the next load on, hence the reload.
  await page.addInitScript(`${habit}; inside.fillInLogins()`);
  await page.reload();
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.waitForURL(`${demo.url}advanced.web`);
});

test('one log-in leads on all windows that stand at the form', async () => {
  const { demo, page } = await openService('advanced.web?a=1#b=2', { serviceLogin: 'qdm' });
  // A page of the same context shares cookies and storage with the first, as a second window of
  // one browser does.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await logIn(page, 'operator', 'pä ss&1');
  await page.waitForURL(`${demo.url}advanced.web?a=1#b=2`);
  demo.answer(pages.advanced, { body: 'The client itself has not been built here.' });
  await other.waitForURL(page.url());
});

// The second address has no scheme, yet a browser reads what follows `//` as a host, so it too
// would lead elsewhere.
test.each(['https://elsewhere.example.test/', '//elsewhere.example.test/'])(
  'a form that is to lead to "%s" leads to the client',
  async (path) => {
    const { page } = await openService(`${urls.login}?${new URLSearchParams({ path })}`);
    expect(await page.locator('[name=path]').inputValue()).toBe('advanced.web');
  },
);

test('"Back" from what a log-in has opened leads neither to the form nor to the screen before it', async () => {
  const { demo, page } = await openService('advanced.web#before', { serviceLogin: 'qdm' });
  await logIn(page, 'operator', 'x');
  await page.getByText('Login failed. Invalid username/password.').waitFor();
  await logIn(page, 'operator', 'pä ss&1');
  await page.waitForURL(`${demo.url}advanced.web#before`);
  // The new ending marks this very history entry. Being led to the client afresh would end in
  // `#before`; only a return to the entry shows `#after`.
  await page.evaluate("history.replaceState(null, '', '#after')");
  await page.evaluate('history.back()');
  await page.waitForURL(/login\.web/);
  await page.waitForURL(`${demo.url}advanced.web#after`);
});

test('a log-out that has never reached the web service is made before the next log-in, and does not end that one', async () => {
  const { demo, page } = await openService('advanced.web', { serviceLogin: 'qdm' });
  await logIn(page, 'operator', 'pä ss&1');
  await expect.poll(() => demo.openLogins().service).toBe(1);
  await page.waitForURL('**/advanced.web');
  // Storage belongs to an origin, so the note can be written from any page of the service, here
  // one that is not the client.
  await page.goto(demo.url + urls.version);
  await page.evaluate(`localStorage.setItem('${logoutNoteOf('/video/advanced.web')}', '[true]')`);
  await page.goto(demo.url + urls.login);
  // Opening the form is enough to make the outstanding log-out. The note has to go with it, or it
  // would strike the next log-in too.
  await expect.poll(() => demo.openLogins().service).toBe(0);
  expect(await page.evaluate('localStorage.length')).toBe(0);
});

test('only administrators see the settings, and no password stands in an address', async () => {
  const { demo, page } = await openService(urls.service);
  await logIn(page, 'admin', 'x');
  await page.getByText('Login failed. Invalid username/password.').waitFor();
  expect(page.url()).toBe(demo.url + urls.service);
  await logIn(page, 'admin ', 'service');
  await page.getByRole('heading', { name: 'Harbour Depot' }).waitFor();
  // Gathers the value of each query parameter in all requests so far, whatever its name.
  const asked = demo.requests().flatMap(({ query }) => query.map(([, value]) => value));
  expect(asked).not.toContain('service');
  await page.goto(`${demo.url}${urls.service}?response=html&auth=x`);
  expect(await page.getByLabel('Password').inputValue()).toBe('');
});
