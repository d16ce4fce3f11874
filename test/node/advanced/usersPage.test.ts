/*
 * Drives the page of users in a real browser against a demo service, and compares what the page
 * shows with what that service has noted. Each test opens its own client through `openUsers`, acts
 * by way of the short locators below, and, where something may be saved, reads the outcome from
 * `changesOf`. `administer` goes past the page and speaks to the service directly, so that a
 * change can come from elsewhere while a form is open. Steps within a test build on each other: a
 * tick or a name left unsaved by one step is often what a later one checks.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type ClientOptions, openClient } from './openClient';
import { configuration, listIds, listLoaded, openConfigPage, publish } from './systems';
import { waitLong } from './waitLong';

/**
 * A number, as the demo notes it under `recorder`; the log-in in `administer` turns it into text.
 */
const DEPOT = 2;

/** The page of users of the depot, which is open to all, and so to whoever administers it. */
async function openUsers(options: ClientOptions = {}) {
  // The options come last, so a test can replace the recorders or the address, while one that
  // gives only `prepare` keeps both.
  const client = await openClient({ recorders: ['depot'], address: configuration, ...options });
  const { page } = client;
  const { 'Harbour Depot': id } = await listIds(page);
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  await publish(page, 'loadServer', id);
  // Polled because publishing only asks for the load. The page of users is opened once the
  // recorder is listed as loaded.
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
  await openConfigPage(page, 'pageUsers', id);
  // Matches with and without a filter: "Displaying 2007 users" as well as "Displaying 1 of 2007
  // users".
  await page.getByText(/^Displaying/).waitFor();
  return client;
}

/**
 * Compares the whole name, so "ines" doesn't find the row of "ines v.". The name goes into the
 * selector as it is, and must hold no double quote.
 */
const rowOf = (page: Page, name: string) => page.locator(`[data-user="${name}"]`);
/**
 * Without `exact`, "Password" would match "Confirm password" too, since Playwright looks for a
 * part of the label and ignores case.
 */
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Gives the tick area within the row, not the row itself. Only the item's name is matched exactly;
 * that of the tree may be a part.
 */
const box = (page: Page, tree: string, name: string) =>
  page.getByRole('tree', { name: tree }).getByRole('treeitem', { name, exact: true }).locator('.tickArea');

/** What the demo has noted, without the time. */
const changesOf = (demo: DemoService) => demo.changes().map(({ time: _time, ...change }) => change);

/** Changes an account as somebody else who is logged in. */
async function administer(demo: DemoService, method: string, data: Record<string, string>): Promise<void> {
  // As the body of a `fetch`, these parameters are sent as a form, with the content type that
  // belongs to it.
  const login = new URLSearchParams({
    s: `${DEPOT}`,
    u: 'admin',
    p: 'harbour',
    l: '1',
    output: 'json',
    responseVersion: '2',
  });
  const reply = await fetch(demo.url + urls.login, { method: 'POST', body: login });
  const { sessionId: s } = (await reply.json()) as { sessionId: string };
  // The method decides what happens to the account, and the query carries both session and data:
  // DELETE with `user=piet` removes piet.
  const { ok } = await fetch(`${demo.url}${urls.users}?${new URLSearchParams({ s, ...data })}`, { method });
  // Ends the test here if the HTTP status is outside 200 to 299, rather than later in a wait for
  // something that can't come.
  expect(ok).toBe(true);
}

test('a new account gets a group of its own, with the ticked cameras and nothing else', async () => {
  const { page, demo } = await openUsers();
  await button(page, 'New').click();
  // Typed without choosing a field, so the name arrives only if "New" has put the focus into the
  // right one.
  await page.keyboard.type('nightwatch');
  await field(page, 'Password').fill('lantern');
  // A password alone isn't enough: "Apply" has to wait for its confirmation.
  expect(await button(page, 'Apply').isDisabled()).toBe(true);
  await field(page, 'Confirm password').fill('lantern');
  await page.getByRole('combobox', { name: 'User group' }).selectOption({ label: 'New User Group...' });
  // The markup must survive as plain text. The row is searched for the literal tags further down,
  // and the demo has to note the same characters.
  await field(page, 'Group name').fill('Night & <b>Fog</b>');
  // The parent's box comes first. As the group must end with exactly Main Gate and Workshop, this
  // click has to leave no camera ticked, and the next two add theirs.
  await box(page, 'Permissions', 'Video Inputs').click();
  await box(page, 'Permissions', 'Main Gate').click();
  await box(page, 'Permissions', 'Workshop').click();
  await button(page, 'Apply').click();
  await rowOf(page, 'nightwatch').getByText('Night & <b>Fog</b>').waitFor();

  // Fields that aren't named here are ignored, but the length and order of the arrays count: the
  // group has to exist before its user, and a third camera would fail the test.
  expect(changesOf(demo)).toMatchObject([
    {
      recorder: DEPOT,
      kind: 'group',
      id: 'Night & <b>Fog</b>',
      done: 'added',
      fields: { cameras: [cameraIds.mainGate, cameraIds.workshop], permissions: { admin: 0 } },
    },
    { recorder: DEPOT, kind: 'user', id: 'nightwatch', done: 'added', fields: { password: 'lantern' } },
  ]);
  // The recorder gets the group once more when it has stored both, and learns nothing new by that.
  await expect.poll(() => demo.requests(urls.users).filter(({ method }) => method === 'PUT').length).toBe(1);
  // Counted only after the PUT has arrived, since a count before it couldn't tell whether that
  // request adds a change.
  expect(changesOf(demo)).toHaveLength(2);
  await expect.poll(() => page.locator('.password').inputValue()).toBe('');
});

test('a new password changes nothing else, also for a member of a shared group', async () => {
  const { page, demo } = await openUsers();
  // Accounts of different standing go through the same steps, among them "ines", who shares a
  // group, and "admin".
  for (const name of ['ines', 'crane service', 'admin']) {
    await rowOf(page, name).click();
    await field(page, 'Password').fill('spring tide');
    await field(page, 'Confirm password').fill('spring tide');
    await field(page, 'Confirm password').press('Enter');
    // The emptied field is the sign that the password was saved. Going on to the next row earlier
    // would leave unsaved changes behind, and the page asks about those.
    await expect.poll(() => field(page, 'Password').inputValue()).toBe('');
  }
  // Compares strictly, so a group or any other field sent along with the password would fail here.
  expect(changesOf(demo)).toEqual(
    ['ines', 'crane service', 'admin'].map((id) => ({
      recorder: DEPOT,
      kind: 'user',
      id,
      done: 'changed',
      fields: { password: 'spring tide' },
    })),
  );
  // Looks for one word only, because the space in "spring tide" would be encoded in an address and
  // hide the whole phrase from the search.
  expect(page.url()).not.toContain('tide');
});

test('others of a shared group are thought of before it changes', async () => {
  const { page, demo } = await openUsers();
  await rowOf(page, 'ines').click();
  await box(page, 'Permissions', 'Workshop').click();
  await button(page, 'Apply').click();
  await page.getByText('This will change permissions or privileges for other custom users.').waitFor();
  // Refusing saves nothing, but leaves the tick in the form. The rest of the test depends on that
  // unsaved tick.
  await button(page, 'No').click();
  expect(changesOf(demo)).toEqual([]);

  // Two ways to leave the form, another row and a new account. Both are answered with "No", so the
  // form must stay as it was.
  for (const leave of [rowOf(page, 'piet'), button(page, 'New')]) {
    await leave.click();
    await page.getByText('You have unsaved changes. Continue?').waitFor();
    await button(page, 'No').click();
  }
  // Nothing is ticked again before this, so Workshop among the stored cameras proves that the edit
  // outlived three refusals.
  await button(page, 'Apply').click();
  await button(page, 'Yes').click();
  // One change only, of the group and not of the user. Its cameras are compared as a whole: the
  // first two remain and Workshop joins them.
  await expect
    .poll(() => changesOf(demo))
    .toMatchObject([
      {
        kind: 'group',
        id: 'Gatekeepers',
        fields: { cameras: [cameraIds.mainGate, cameraIds.carPark, cameraIds.workshop] },
      },
    ]);
});

test('a refused name stays in the form, and out of the list', async () => {
  const { page, demo } = await openUsers();
  await rowOf(page, 'ines').click();
  await field(page, 'Username').fill('piet');
  await button(page, 'Apply').click();
  await page.getByText(/username already exists/).waitFor();
  await button(page, 'OK').click();

  // Replaces the answer to one PUT with a refusal. Its `errorText` has to appear in the dialog
  // below the page's own sentence.
  demo.answerOne({ path: urls.users, method: 'PUT' }, { body: { success: false, errorText: 'Too short' } });
  await field(page, 'Username').fill('i');
  await button(page, 'Apply').click();
  await page.getByRole('alertdialog').getByText('Error updating user account.\nToo short').waitFor();
  await button(page, 'OK').click();
  // The form keeps the refused name so that it can be corrected, while the list still has "ines"
  // until something is really stored.
  expect(await field(page, 'Username').inputValue()).toBe('i');
  expect(await rowOf(page, 'ines').count()).toBe(1);
  await button(page, 'Cancel').click();
  expect(await field(page, 'Username').inputValue()).toBe('ines');
  expect(changesOf(demo)).toEqual([]);
});

test('a rename whose answer is lost is found out, and is no news to the one who has asked for it', async () => {
  const { page, demo } = await openUsers();
  await rowOf(page, 'ines').click();
  await field(page, 'Username').fill('ines v.');
  // The demo renames the account but drops the connection, so the page sees a failure although the
  // change has been made.
  demo.answerOne({ path: urls.users, method: 'PUT' }, { fault: 'drop', isCarriedOut: true });
  await button(page, 'Apply').click();
  // Some browsers ask a second time by themselves, and then hear that there is no such user any more.
  await page.getByRole('alertdialog').getByText('Error updating user account.').waitFor();
  await button(page, 'OK').click();
  // No answer has told the page of the success, so it can show this heading only after learning
  // the new name from the service.
  await page.getByRole('heading', { name: 'ines v.' }).waitFor();
  expect(await rowOf(page, 'ines v.').getAttribute('aria-selected')).toBe('true');
  // The form must take the new name as its saved state. Otherwise the rename would still count as
  // an unsaved change.
  expect(await button(page, 'Apply').isDisabled()).toBe(true);
  expect(await page.getByRole('alertdialog').count()).toBe(0);
});

test('an account that somebody else deletes can be made again, with a new password', async () => {
  const { page, demo } = await openUsers();
  await page.clock.install();
  await rowOf(page, 'piet').click();
  await box(page, 'Permissions', 'Workshop').click();
  await button(page, 'Apply').click();
  const question = page.getByText('This will change permissions or privileges for other custom users.');
  await question.waitFor();
  // Deletes the account while the question about the group is still open, which makes that
  // question out of date.
  await administer(demo, 'DELETE', { user: 'piet' });
  await waitLong(page.getByText('This account no longer exists.'));
  await button(page, 'OK').click();
  expect(await question.count()).toBe(0); // a "Yes" would make an account without a password
  expect(await field(page, 'Password').inputValue()).toBe('');
  // The account would now be a new one, so it needs a password before it can be applied, and there
  // is nothing left to delete.
  expect(await button(page, 'Apply').isDisabled()).toBe(true);
  expect(await button(page, 'Delete').isDisabled()).toBe(true);
  await field(page, 'Password').fill('new');
  await field(page, 'Confirm password').fill('new');
  await button(page, 'Apply').click();
  await button(page, 'Yes').click();
  // The first entry comes from `administer`, the other two from the form. The changed group shows
  // that the tick for Workshop was kept, and it is stored before the account is added.
  await expect
    .poll(() => changesOf(demo))
    .toMatchObject([
      { done: 'deleted' },
      { kind: 'group', done: 'changed' },
      { id: 'piet', done: 'added', fields: { password: 'new' } },
    ]);
});

test('among 2,000 accounts, news that tell nothing new touch nothing, and a hidden page asks for none', async () => {
  // The depot has 7 accounts of its own, and 2,000 more make the 2,007 that the page counts.
  const { page, demo } = await openUsers({ prepare: (service) => service.addAccounts(DEPOT, 2000) });
  await page.getByText('Displaying 2007 users').waitFor();
  // In capitals, to show that the filter ignores case: it still finds "Account 1999".
  await page.locator('.pageUsers .filterTextBox').fill('ACCOUNT 1999');
  await page.getByText('Displaying 1 of 2007 users').waitFor();
  await rowOf(page, 'Account 1999').click();
  // Left unsaved on purpose. If news redrew the form, this name would be lost.
  await field(page, 'Username').fill('Account 2001');
  // Runs in the page and counts every change to the elements, attributes and texts of the users
  // page. It starts after the edit, so that the test's own steps aren't counted.
  await page.evaluate(`
    globalThis.touched = 0;
    new MutationObserver((records) => { globalThis.touched += records.length; })
      .observe(document.querySelector('.pageUsers'), { subtree: true, childList: true, attributes: true, characterData: true });
  `);
  // Forgetting makes the counts start at zero, so at least two requests to each address fall
  // within the time that is observed.
  demo.forgetRequests();
  await expect.poll(() => demo.requests(urls.users).length).toBeGreaterThan(1);
  await expect.poll(() => demo.requests(urls.serverUsers).length).toBeGreaterThan(1);
  expect(await page.evaluate('globalThis.touched')).toBe(0);

  await page.getByRole('button', { name: 'Live', exact: true }).click();
  expect(await page.locator('.pageUsers .username').inputValue()).toBe('Account 2001');
  demo.forgetRequests();
  // Requests of any kind serve as a clock here. Without waiting for at least nine, an empty list
  // of user requests could just mean that no time had passed.
  await expect.poll(() => demo.requests().length).toBeGreaterThan(8);
  const asked = [urls.users, urls.userGroups, urls.serverUsers].flatMap((path) => demo.requests(path));
  expect(asked).toEqual([]);
});

test('what others look after can only be read', async () => {
  const { page } = await openUsers();
  await rowOf(page, 'security desk').click();
  expect(await field(page, 'Password').isDisabled()).toBe(true);
  expect(await button(page, 'Delete').isDisabled()).toBe(true);
  // "admin" can be neither deleted nor renamed, though a test above gives it a new password.
  await rowOf(page, 'admin').click();
  expect(await button(page, 'Delete').isDisabled()).toBe(true);
  expect(await field(page, 'Username').isDisabled()).toBe(true);

  // A second client, whose whole recorder has its users managed elsewhere. The buttons must stay
  // disabled even with a row selected.
  const { page: other } = await openUsers({ prepare: (service) => service.manageUsers(DEPOT, true) });
  await rowOf(other, 'ines').click();
  for (const name of ['New', 'Delete', 'Apply', 'Cancel']) {
    expect(await button(other, name).isDisabled()).toBe(true);
  }
});

test('in a small window, the preview of a camera comes over no box that was free before', async () => {
  const { page } = await openUsers({ browser: { viewport: { width: 1024, height: 600 } } });
  await rowOf(page, 'piet').click();
  // Goes beyond the end on purpose; the browser stops at the last possible position.
  await page.evaluate(`document.querySelector('.userConfig').scrollTo(0, 9999)`);
  const preview = page.locator('.videoPreviewContainer');
  const before = await preview.boundingBox();
  await box(page, 'Permissions', 'Fuel Store').click();
  // A second child in the preview is the sign that something has been put in. Measured earlier,
  // the box might not have had its chance to grow or move.
  await preview.locator('> :nth-child(2)').waitFor();
  expect(await preview.boundingBox()).toEqual(before);
});

test('in a low window, whoever goes up by the keyboard sees each row that they may tick', async () => {
  const { page } = await openUsers({ browser: { viewport: { width: 1280, height: 520 } } });
  await rowOf(page, 'piet').click();
  const rows = page.getByRole('tree', { name: 'Permissions' }).getByRole('treeitem');
  await rows.last().focus();
  // Tests a point 20 pixels right of and 10 below the corner of the focused row. If another
  // element covers it, or it lies outside the window, where `elementFromPoint` gives null, the
  // answer is false.
  const isFocusSeen = () =>
    page.evaluate<boolean>(`(() => {
      const { left, top } = document.activeElement.getBoundingClientRect();
      return document.activeElement.contains(document.elementFromPoint(left + 20, top + 10));
    })()`);
  const seen: boolean[] = [];
  // One press fewer than there are rows: with 5 rows, `left` runs from 5 to 2, and four presses
  // lead from the last to the first.
  for (let left = await rows.count(); left > 1; left--) {
    await page.keyboard.press('ArrowUp');
    seen.push(await isFocusSeen());
  }
  expect(seen).not.toContain(false);
});
