/**
 * Two administrators look after the same recorder, each in a browser of their own, while it stores changes late and answers get lost.
 * What one of them has changed must never seem to be undone, and what the other one has changed must be told.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import {
  connect,
  dialog,
  logIn,
  openAfresh,
  PATIENCE,
  row,
  seeConnected,
  serveClient,
} from './browserClient';
import { button, type Login } from './user';

/**
 * Lets two browser pages change the same accounts, groups and devices of one demo recorder, and
 * compares what both pages show with the changes that the recorder has noted. `openForBoth`
 * prepares the two pages, `loseAnswer` cuts off one answer, and `insist` goes on as a patient user
 * would. Where a value must not flicker back, `watch` has to start before the change, as it
 * records what the page shows from then on. The recorder's list of changes then proves that
 * nothing was done twice and nothing was overwritten.
 */
const ADMINISTRATOR: Login = { username: 'admin', password: 'gate' };
const DEPUTY: Login = { username: 'deputy', password: 'second key' };

const FRONT_DOOR = 771;
const BACK_DOOR = 1027;

/** Of the device from which the front door's video comes. */
const OLD_ADDRESS = '10.0.0.100';

/**
 * Gives an assertion that is tried again, so a matcher has to follow and be awaited.
 */
const until = (look: () => unknown) => expect.poll(look, PATIENCE);

/**
 * Exact, because "Password" would also match "Confirm password".
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const choice = (page: Page, name: string) => page.getByRole('combobox', { name });
const user = (page: Page, name: string) => page.locator(`[data-user="${name}"]`);
const device = (page: Page, address: string) => page.getByRole('row').filter({ hasText: address });
const alert = (page: Page) => page.getByRole('alertdialog');

/** What clients have done to things of one kind, or to a single one. */
const changesOf = (demo: DemoService, kind: string, id?: string) =>
  demo
    .changes()
    .filter((change) => change.kind === kind && change.id === (id ?? change.id))
    .map(({ done, fields }) => ({ done, fields }));

/** Loses the next answer to a change, which the recorder has carried out. Browsers send it again by themselves if none has begun. */
const loseAnswer = (demo: DemoService, path: string, method: string) =>
  demo.answerOne({ path, method }, { fault: 'cut' });

/**
 * Resolves once the page shows the recorder as connected, so callers can go straight to its
 * entries.
 */
async function administer(address: string, login: Login): Promise<Page> {
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 } });
  await connect(page, 'North Gate');
  await logIn(dialog(page, 'Log in to North Gate'), login);
  await seeConnected(page, 'North Gate');
  return page;
}

/**
 * Fills in the form without applying it, so that a test can first add a group's name or arrange
 * for a lost answer.
 */
async function addAccount(page: Page, { username, password }: Login, group: string): Promise<void> {
  await button(page, 'New').click();
  await field(page, 'Username').fill(username);
  await field(page, 'Password').fill(password);
  await field(page, 'Confirm password').fill(password);
  await choice(page, 'User group').selectOption(group);
}

/** Both on a page of the recorder, the second one by an account that the first one has just made. */
async function openForBoth(name: string) {
  const { demo, address } = await serveClient({ recorders: ['northGate'] });
  const first = await administer(address, ADMINISTRATOR);
  await row(first, 'Users').click();
  await addAccount(first, DEPUTY, 'Administrators');
  await button(first, 'Apply').click();
  // The recorder must have the account before the deputy can log in with it.
  await user(first, DEPUTY.username).waitFor();
  const second = await administer(address, DEPUTY);
  for (const page of [first, second]) await row(page, name).click();
  return { demo, first, second };
}

/** Notes what an expression gives on a page, frame by frame, whenever it is something else, and tells all of that when it is asked. */
async function watch(page: Page, expression: string): Promise<() => Promise<unknown[]>> {
  // The expression becomes part of a script that runs in the page. Equal values in a row are noted
  // once: Guards, Guards, Gatekeepers gives two notes, and a short return to Guards would give two
  // more. While the list is empty, undefined isn't noted, so an element that is yet to appear
  // leaves no trace.
  const notes = await page.evaluateHandle<unknown[]>(`(() => {
    const notes = [];
    const look = () => {
      const now = ${expression};
      if (now !== notes.at(-1)) notes.push(now);
      requestAnimationFrame(look);
    };
    look();
    return notes;
  })()`);
  // The handle refers to the list in the page, which goes on growing, so each call gives its state
  // at that time.
  return () => notes.jsonValue();
}

/**
 * Reads the second cell of the account's row, or undefined as long as there is no such row.
 */
const groupOf = (name: string) =>
  `document.querySelector('[data-user="${name}"]')?.cells[1].textContent.trim()`;
const boxOf = (address: string) => `document.querySelector('[aria-label="${address}"]')?.checked`;

/** Reads what the page tells, and sends the change again for as long as the page offers that. */
const insist = (page: Page) =>
  until(async () => {
    // A message comes first: Apply is looked at only when none is open. The poll ends when there
    // is neither a message nor an enabled button.
    const isTelling = await alert(page).isVisible();
    const isOffering = !isTelling && (await button(page, 'Apply').isEnabled());
    if (isTelling) await button(page, 'OK').click();
    if (isOffering) await button(page, 'Apply').click({ force: true }); // it may be disabled by now
    return isTelling || isOffering;
  }).toBe(false);

test('two administrators change one group at the same time, and the recorder has both changes', async () => {
  const { demo, first, second } = await openForBoth('Users');
  // Started before anything is changed, so that the old name is the first note on both pages.
  const seen = await Promise.all([first, second].map((page) => watch(page, groupOf('guard'))));
  // Both forms are open before the first change, so each starts from the same state of the group.
  for (const page of [first, second]) await user(page, 'guard').click();
  // Typed but not applied yet: the other one's change arrives while this is still unsaved.
  await field(first, 'Group name').fill('Gatekeepers');
  await row(second, 'Back door').press('Space');
  // Takes the next matching request, so it has to be set right before Apply.
  loseAnswer(demo, urls.users, 'PUT');
  await button(second, 'Apply').click();
  await alert(second).getByText('Error updating user account.').waitFor();
  await insist(second);
  // The other one's camera appears in the form that is open here, and the name typed there must
  // survive that.
  await first.getByRole('treeitem', { name: 'Back door', checked: true }).waitFor(PATIENCE);
  expect(await field(first, 'Group name').inputValue()).toBe('Gatekeepers');
  await button(first, 'Apply').click();

  await user(second, 'guard').getByText('Gatekeepers').waitFor();
  // One entry for the cameras, although the answer was lost and Apply may have been pressed again.
  // The second entry holds the name alone, so the form that was opened earlier hasn't sent its old
  // list of cameras.
  expect(changesOf(demo, 'group', 'Guards')).toEqual([
    { done: 'changed', fields: { cameras: [FRONT_DOOR, BACK_DOOR] } },
    { done: 'changed', fields: { name: 'Gatekeepers' } },
  ]);
  // Exactly two notes: the old name has not come back on either page after the new one was shown.
  for (const look of seen) await expect.poll(look, PATIENCE).toEqual(['Guards', 'Gatekeepers']);
  for (const page of [first, second]) expect(await alert(page).count()).toBe(0);
});

test('what one administrator has changed of an account stays so, and is told to the other one, who loses nothing typed', async () => {
  const { demo, first, second } = await openForBoth('Users');
  const look = await watch(first, groupOf('guard'));
  for (const page of [first, second]) await user(page, 'guard').click();
  // Left unsaved while the first administrator moves the account to another group.
  await field(second, 'Password').fill('window');
  await field(second, 'Confirm password').fill('window');
  await choice(first, 'User group').selectOption('Operators');
  await button(first, 'Apply').click();

  await alert(second).getByText("This account's user group has changed.").waitFor(PATIENCE);
  // Closes the message. The password typed before it must still be there to be applied.
  await second.keyboard.press('Escape');
  loseAnswer(demo, urls.users, 'PUT');
  await button(second, 'Apply').click();
  await insist(second);
  // The later change carries just the password. Had it sent the group as well, the account would
  // be back among the Guards.
  expect(changesOf(demo, 'user', 'guard')).toEqual([
    { done: 'changed', fields: { group: 'Operators' } },
    { done: 'changed', fields: { password: 'window' } },
  ]);
  expect(await look()).toEqual(['Guards', 'Operators']);
  expect(await alert(first).count()).toBe(0);
});

test('a new account whose answer is lost is made once, with its group', async () => {
  const { demo, first, second } = await openForBoth('Users');
  await addAccount(first, { username: 'pia', password: 'lantern' }, 'New User Group...');
  await field(first, 'Group name').fill('Night');
  // Takes the back door out of the new group, which is why the recorder is expected to list the
  // front door alone.
  await row(first, 'Back door').press('Space');
  loseAnswer(demo, urls.users, 'POST');
  await button(first, 'Apply').click();
  await alert(first).getByText('Error adding user account.').waitFor();
  await insist(first);
  // The other page must show the account together with its new group, without being loaded again.
  await user(second, 'pia').getByText('Night').waitFor(PATIENCE);
  // `toMatchObject` allows further fields but not further entries, so an account that is added
  // twice would fail here.
  expect(changesOf(demo, 'user', 'pia')).toMatchObject([{ done: 'added', fields: { password: 'lantern' } }]);
  expect(changesOf(demo, 'group', 'Night')).toMatchObject([
    { done: 'added', fields: { cameras: [FRONT_DOOR] } },
  ]);
});

test('a new device whose answer is lost is added once', async () => {
  const { demo, first, second } = await openForBoth('IP Cameras');
  await button(first, 'New').click();
  await choice(first, 'Type').selectOption('Acme Encoder');
  await field(first, 'Address').fill('10.0.0.150');
  loseAnswer(demo, urls.devices, 'POST');
  await button(first, 'Apply').click();
  await alert(first).getByText('Error in saving device.').waitFor();
  await insist(first);
  // The address was typed without a port, and the list shows it with one.
  await device(second, '10.0.0.150:8443').waitFor(PATIENCE);
  // Asks for changes to devices of any id, so a second device made by sending again would show up.
  expect(changesOf(demo, 'device')).toMatchObject([{ done: 'added', fields: { host: '10.0.0.150' } }]);
});

test('a device keeps what each of two administrators has changed of it', async () => {
  const { demo, first, second } = await openForBoth('IP Cameras');
  for (const page of [first, second]) await device(page, OLD_ADDRESS).click();
  // Remains unsaved while the second administrator changes the address of the same device.
  await field(first, 'Username').fill('recorder 2');
  await field(second, 'Address').fill('10.0.0.160');
  loseAnswer(demo, urls.devices, 'PUT');
  await button(second, 'Apply').click();
  await insist(second);
  // The new address has reached the first page, so the check that follows shows whether the typed
  // name has outlived the update.
  await device(first, '10.0.0.160').waitFor(PATIENCE);
  expect(await field(first, 'Username').inputValue()).toBe('recorder 2');
  await button(first, 'Apply').click();
  await until(() => field(first, 'Username').inputValue()).toBe('');

  // The box is found by its address, so watching can start only now that both pages have the new
  // one.
  const lookFirst = await watch(first, boxOf('10.0.0.160'));
  const lookSecond = await watch(second, boxOf('10.0.0.160'));
  await first.getByRole('checkbox', { name: '10.0.0.160' }).uncheck();
  // Waits for the second page, which learns of the change from the recorder. The first page is
  // then read once: a box that had jumped back for a moment would have left more than these two
  // notes.
  await until(lookSecond).toEqual([true, false]);
  expect(await lookFirst()).toEqual([true, false]);
  // Three changes with one field each: neither page has written back an old value of what the
  // other one changed, and the lost answer has not led to a second change of the address.
  expect(changesOf(demo, 'device')).toEqual([
    { done: 'changed', fields: { host: '10.0.0.160' } },
    { done: 'changed', fields: { user: 'recorder 2' } },
    { done: 'changed', fields: { enabled: false } },
  ]);
});
