/*
 * Runs the client in a browser while the web service stops naming one recorder for a time, and
 * checks that unsaved work and open pages come through. Each test starts from administerGate,
 * which logs in to that recorder and returns leaveOut and bringBack. Both change what the demo
 * service answers for the list of systems and then wait until the page shows the effect, so a test
 * may act as soon as they resolve. They are used in pairs, and what happens between them happens
 * while the system is absent.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { openClient } from './openClient';
import { askForPassword, configuration, listIds, typeLogin } from './systems';
import { waitLong } from './waitLong';

const GATE = 'North Gate';
const FRONT_DOOR = 771;

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });
/**
 * The click goes to the tick area inside the tree item, as a click on the item itself selects it,
 * as with "Users" below.
 */
const box = (page: Page, name: string) =>
  page.getByRole('treeitem', { name, exact: true }).locator('.tickArea');

const inTree = (page: Page, name: string) => page.getByRole('treeitem', { name, exact: true });

/** An administrator of a recorder, and what has the web service leave that out of its list, or name it again. */
async function administerGate() {
  const { page, demo } = await openClient({ recorders: ['warehouse', 'northGate'], address: configuration });
  // The clock is replaced before the log-in, so timers that the page starts from here on follow
  // the installed clock.
  await page.clock.install();
  const { [GATE]: id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'admin', 'gate');
  await inTree(page, 'Users').waitFor();
  const notice = page.getByText(`You cannot access ${GATE} right now.`);
  const leaveOut = async () => {
    demo.answer(urls.getServerList, { lists: 'first' });
    await waitLong(notice, 5000);
  };
  const bringBack = async () => {
    demo.answer(urls.getServerList);
    await waitLong(inTree(page, 'Users'));
    // By now the tree is back, so the count is taken once, without waiting: the notice must not
    // linger beside it.
    expect(await notice.count()).toBe(0);
  };
  return { page, demo, id, leaveOut, bringBack };
}

test('what is typed and ticked of an account outlives a while in which the web service does not list its system', async () => {
  const { page, demo, leaveOut, bringBack } = await administerGate();
  await inTree(page, 'Users').click();
  await button(page, 'New').click();
  await field(page, 'Username').fill('nightwatch');
  await field(page, 'Password').fill('lantern');
  await field(page, 'Confirm password').fill('lantern');
  await page.getByRole('combobox', { name: 'User group' }).selectOption({ label: 'New User Group...' });
  await field(page, 'Group name').fill('Night');
  await box(page, 'Configuration').click();
  await box(page, 'Back door').click();

  // Puts the focus where it is expected again after the absence.
  await field(page, 'Group name').focus();

  await leaveOut();
  // Proves that the form was really gone, without which the checks below would say nothing about
  // bringing it back.
  expect(await button(page, 'New').isVisible()).toBe(false);
  await bringBack();
  await field(page, 'Group name').and(page.locator(':focus')).waitFor();
  expect(await inTree(page, 'Users').getAttribute('aria-selected')).toBe('true');
  await button(page, 'Apply').click();
  // Arrays must match in length and order: the group is saved before the user who belongs to it,
  // and nothing else is sent.
  await expect
    .poll(() => demo.changes())
    .toMatchObject([
      { kind: 'group', id: 'Night', fields: { cameras: [FRONT_DOOR] } },
      { kind: 'user', id: 'nightwatch', fields: { password: 'lantern' } },
    ]);
});

test('whoever goes elsewhere meanwhile finds it again but for passwords, and is asked before the browser closes it', async () => {
  const { page, leaveOut, bringBack } = await administerGate();
  await inTree(page, 'Users').click();
  await page.locator('[data-user=guard]').click();
  await field(page, 'Username').fill('night guard');
  await field(page, 'Password').fill('lantern');
  await leaveOut();
  await inTree(page, 'Client Settings').click();
  // Listening starts before the close, which does not wait for the question. Dismissing it keeps
  // the page open for the rest of the test.
  const question = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  await (await question).dismiss();

  await bringBack();
  expect(await button(page, 'New').isVisible()).toBe(false);
  await inTree(page, 'Users').click();
  expect(await field(page, 'Username').inputValue()).toBe('night guard');
  expect(await field(page, 'Password').inputValue()).toBe('');
  await page.getByText('The password that you have typed was removed.').waitFor();
});

test('a camera finds its page again, with all that is ticked in a dialog there, unless its device has gone meanwhile', async () => {
  const { page, demo, id, leaveOut, bringBack } = await administerGate();
  await inTree(page, 'IP Cameras').press('ArrowRight');
  await inTree(page, 'Back door').click();
  await button(page, 'Apply to Other Cameras…').click();
  const other = page.getByRole('row').getByRole('checkbox', { name: 'Front door' });
  await other.uncheck();
  await leaveOut();
  expect(await other.isVisible()).toBe(false);
  await bringBack();
  expect(await other.isChecked()).toBe(false);

  await leaveOut();
  // The camera goes while its system is unlisted, so the page can learn of it only once the system
  // is back.
  demo.deleteItem(id, 'cameras', 'Back door');
  await bringBack();
  await waitLong(page.getByRole('alertdialog').getByText('This camera has been deleted or disabled.'));
  await button(page, 'OK').click();
  await page.getByRole('heading', { name: 'IP Cameras' }).waitFor();
});
