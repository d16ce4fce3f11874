/** Looks after recorders with the built browser client, and leaves no trace of who has done it. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { findSecrets } from '../../findSecrets';
import { STORED } from '../advanced/stored';
import { EnginePage } from '../engines/EnginePage';
import {
  connect,
  dialog,
  openAfresh,
  PATIENCE,
  panel,
  row,
  seeConnected,
  seeMoving,
  serveClient,
  system,
} from './browserClient';
import { checkAccessibility } from './checkAccessibility';
import { button, type Login } from './user';

const NORTH_GATE = 1;
const NEW_NAME = 'Gate & Yard';

const ADMINISTRATOR: Login = { username: 'admin', password: 'gate & key 7' };
/**
 * These characters have a meaning in markup, addresses or queries, so a place that escapes them
 * wrongly would spoil the name or the log-in.
 */
const GUEST: Login = { username: 'Tom & <b>Jerry', password: 'cheese; 42%' };

const until = (look: () => unknown) => expect.poll(look, PATIENCE);

/** What the recorders have changed, without the time. */
const listChanges = (demo: DemoService) => demo.changes().map(({ time: _time, ...change }) => change);

async function logIn(page: Page, { username, password }: Login): Promise<void> {
  // The log-in is asked for only when the recorder is to be connected, so the dialog is awaited
  // after that.
  await connect(page, 'North Gate');
  const asked = dialog(page, 'Log in to North Gate');
  await asked.getByLabel('Username').fill(username);
  await asked.getByLabel('Password').fill(password);
  await asked.getByRole('button', { name: 'OK' }).click();
  await seeConnected(page, 'North Gate');
}

/** Gives the recorder another name, which it refuses at first. */
async function rename(page: Page, demo: DemoService): Promise<void> {
  await row(page, 'System').click();
  const name = page.getByLabel('System name');
  await name.fill(NEW_NAME);
  await checkAccessibility(page);
  const refusal = { body: { success: false, errorText: 'Not now' } };
  // Only the next of these requests is refused, in the place of the recorder, so the second Apply
  // below goes through.
  demo.answerOne({ path: urls.systemInfo, method: 'POST' }, refusal);
  await button(page, 'Apply').click();
  await page.getByRole('alertdialog').getByText('Not now').waitFor();
  await checkAccessibility(page);
  await button(page, 'OK').click();
  await row(page, 'North Gate').waitFor();
  // The refused name has to stay in the field: the second Apply sends it without its being typed
  // again.
  expect(await name.inputValue()).toBe(NEW_NAME);
  expect(demo.changes()).toEqual([]);

  await button(page, 'Apply').click();
  await row(page, NEW_NAME).waitFor();
  const named = { recorder: NORTH_GATE, kind: 'system', id: `${NORTH_GATE}` };
  expect(listChanges(demo)).toEqual([{ ...named, done: 'changed', fields: { name: NEW_NAME } }]);
}

/** Makes an account that may use one of the two cameras. */
async function addGuest(page: Page): Promise<void> {
  await row(page, 'Users').click();
  await button(page, 'New').click();
  await page.getByRole('textbox', { name: 'Username' }).fill(GUEST.username);
  // Without exact, this name would also fit the field Confirm password, since Playwright then
  // accepts a part of the name in either letter case.
  await page.getByRole('textbox', { name: 'Password', exact: true }).fill(GUEST.password);
  await page.getByRole('textbox', { name: 'Confirm password' }).fill(GUEST.password);
  await page.getByLabel('User group').selectOption('New User Group...');
  await page.getByLabel('Group name').fill('Guests');
  // Takes this camera away from the new group: later the guest finds Front door and not Back door.
  await row(page, 'Back door').press('Space');
  await checkAccessibility(page);
  await button(page, 'Apply').click();
  await page.getByRole('row').filter({ hasText: GUEST.username }).getByText('Guests').waitFor();
  await until(() => page.getByRole('textbox', { name: 'Username' }).inputValue()).toBe(''); // all steps are done
}

/** Has the client log in as the guest from now on. */
async function becomeGuest(page: Page): Promise<void> {
  await row(page, 'System Log-ins').click();
  await system(page, NEW_NAME).click();
  await page.getByRole('radio', { name: /^Log in with this/ }).check();
  await page.getByRole('textbox', { name: 'Username' }).fill(GUEST.username);
  await page.getByRole('textbox', { name: 'Password' }).fill(GUEST.password);
  await checkAccessibility(page);
  await button(page, 'Apply').click();
  // The guest may not look after users, so the loss of this row tells that the new log-in has
  // taken the place of the administrator's.
  await row(page, 'Users').waitFor({ state: 'detached' });
}

/** Searches all that the page shows, holds and has stored, and the addresses that it has asked at. */
async function findLeftSecrets(page: Page, demo: DemoService): Promise<string[]> {
  // What somebody has typed is not in page.content(), which gives the attributes and not the
  // present values, so the fields are read on their own. The field with the page's key is left
  // out.
  const values = await page.evaluate<string[]>(
    `[...document.querySelectorAll('input:not(#rkey)')].map(({ value }) => value)`,
  );
  const pageKey = await page.locator('#rkey').inputValue(); // the web service itself puts it there
  // Takes out the first occurrence only. If the key stood anywhere else in the page, that copy
  // would still be searched.
  const content = (await page.content()).replace(pageKey, '');
  const held = [content, ...values, await page.evaluate<string>(STORED)].join('\n');
  const asked = demo.requests().map(({ path, query }) => `${path} ${JSON.stringify(query)}`);
  // Secrets of up to six characters are passed over, as they could turn up in other text by
  // chance. In the addresses only the two passwords are looked for.
  return [
    ...findSecrets(
      held,
      demo.secrets().filter((secret) => secret.length > 6),
    ),
    ...findSecrets(asked.join('\n'), [ADMINISTRATOR.password, GUEST.password]),
  ];
}

test('an administrator renames a recorder and makes a user, who sees the ticked camera and leaves no trace', async () => {
  const { demo, address } = await serveClient({
    recorders: ['northGate'],
    longSessionIds: true,
    road: { leadsToHttps: 301 },
  });
  // Set before the page opens, since the log-in that follows uses it.
  demo.setPassword(NORTH_GATE, ADMINISTRATOR.username, ADMINISTRATOR.password);
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 } });
  await logIn(page, ADMINISTRATOR);
  await rename(page, demo);
  await addGuest(page);
  await becomeGuest(page);

  await button(page, 'Live').click();
  await row(page, 'Front door').dblclick();
  await seeMoving(panel(page, 1, 'Front door'));
  expect(await page.getByRole('treeitem').count()).toBe(2); // the recorder, and its one camera for guests

  // Has to come before the page is left, as it reads the open page and what that has stored.
  expect(await findLeftSecrets(page, demo)).toEqual([]);
  // Leaving the page is what has to end the log-ins. Their number is polled, as the service may
  // hear of it a little later.
  await page.goto('about:blank');
  await until(() => demo.openLogins()).toMatchObject({ recorder: 0, service: 0 });
});

test.each([
  { viewport: { width: 1024, height: 768 }, wayToUsers: [] },
  { viewport: { width: 390, height: 844 }, wayToUsers: ['#hideShowNav'] }, // there the tree lies over the page
])('a finger gives an account another password in $viewport', async ({ viewport, wayToUsers }) => {
  const { demo, address } = await serveClient({ recorders: ['depot'] });
  // Playwright refuses to tap in a context without touch.
  const page = await openAfresh(address, { viewport, hasTouch: true });
  await page.locator('#configuration').tap();
  await button(page, 'Connect All').tap();
  // For the wide window the list is empty, since the tree is in sight at once.
  for (const control of wayToUsers) await page.locator(control).tap();
  await row(page, 'Users').tap();
  await page.getByRole('row').filter({ hasText: 'piet' }).tap();
  const password = page.getByRole('textbox', { name: 'Password', exact: true });
  await password.fill('spring tide');
  await page.getByRole('textbox', { name: 'Confirm password' }).fill('spring tide');
  await checkAccessibility(page);
  await button(page, 'Apply').tap();
  // The emptied field is the sign that the change is done; before that, the list of changes could
  // still be empty.
  await until(() => password.inputValue()).toBe('');
  const piet = { recorder: 2, kind: 'user', id: 'piet' };
  // The password is the one field that may differ: whatever else the form sends has to leave the
  // account as it was.
  expect(listChanges(demo)).toEqual([{ ...piet, done: 'changed', fields: { password: 'spring tide' } }]);
});

test('a tablet with WebKit renames a recorder', async () => {
  const { demo, address } = await serveClient({ recorders: ['depot'] });
  // EnginePage has calls of its own, by selector and name, in place of Playwright's locators.
  await EnginePage.use('webkit', { width: 1024, height: 768 }, async (page) => {
    await page.goto(address);
    await page.click({ selector: 'button', name: 'Configuration' });
    await page.click({ selector: 'button', name: 'Connect All' });
    await page.click({ selector: '[role="treeitem"]', name: 'System' });
    await page.type({ selector: '.systemName' }, NEW_NAME);
    await checkAccessibility(page);
    await page.click({ selector: 'button', name: 'Apply' });
    await page.waitFor({ selector: '[role="treeitem"]', name: NEW_NAME });
    // Exactly one change has to be there, though it may hold more than the fields named here.
    expect(listChanges(demo)).toMatchObject([{ kind: 'system', fields: { name: NEW_NAME } }]);
    expect(await page.listErrors()).toEqual([]);
  });
});
