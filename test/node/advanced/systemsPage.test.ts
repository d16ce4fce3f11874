/*
 * Uses the list of systems as a visitor does: its rows, its filter, the menus of its columns and
 * connections, and the notice for a page that fails to load. Tests find a row by the system's name
 * and wait for the text of its connection before they go on.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openClient } from './openClient';
import { askForPassword, configuration, listIds } from './systems';

/**
 * Matches part of the row's text, so a name that is contained in another would find both rows.
 */
const rowOf = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name });

/** What the rows that are seen say of the name, the connection and the recorded days. */
const rowsOf = async (page: Page) => {
  // Rows that the filter hides are left out. The cells come as one flat list and are cut into
  // threes, so row 1 takes cells 3 to 5; this needs all three cells in every row.
  const rows = page.locator('.systemsTable tbody tr:visible');
  const cells = await rows.locator(':is(.name, .connection, .days)').allInnerTexts();
  return Array.from({ length: await rows.count() }, (_, row) => cells.slice(3 * row, 3 * row + 3));
};

test('systems are listed by name, and "Connect All" takes those that the filter leaves', async () => {
  const { page, demo } = await openClient({
    recorders: ['warehouse', 'depot', 'northGate'],
    address: configuration,
  });
  await rowOf(page, 'Warehouse').waitFor();
  expect(await rowsOf(page)).toEqual([
    ['Harbour Depot', 'Disconnected by user.', ''],
    ['North Gate', 'Disconnected by user.', ''],
    ['Warehouse', 'Disconnected by user.', ''],
  ]);

  // Capitals find "Warehouse" too, so the filter ignores case.
  await page.getByPlaceholder('Filter').fill('WARE');
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await rowOf(page, 'Warehouse').getByText('Connected', { exact: true }).waitFor();
  // The other rows have to be visible again to show that they weren't connected.
  await page.getByPlaceholder('Filter').fill('');
  expect(await rowsOf(page)).toEqual([
    ['Harbour Depot', 'Disconnected by user.', ''],
    ['North Gate', 'Disconnected by user.', ''],
    ['Warehouse', 'Connected', expect.stringMatching(/^\d+$/)],
  ]);
  await page.getByText('1 of 3 connected').waitFor();
  // One request for cameras means that one system was connected.
  expect(demo.requests('cameralist.web')).toHaveLength(1);
});

test('a column that the user has hidden stays so at the next visit', async () => {
  const { page } = await openClient({ recorders: ['warehouse'], address: configuration });
  const head = (name: string) => page.getByRole('columnheader', { name });
  // The menu opens from another column's head and lists the columns to show.
  await head('Model').click({ button: 'right' });
  await page.getByRole('menuitemcheckbox', { name: 'Version' }).click();
  await head('Version').waitFor({ state: 'hidden' });
  await page.reload();
  // `count` doesn't wait, so without this a table that isn't drawn yet would pass for one without
  // the column.
  await head('Model').waitFor();
  expect(await head('Version').count()).toBe(0);
});

test('the menu of a connection connects and disconnects, with the keyboard too', async () => {
  const { page } = await openClient({ recorders: ['warehouse'], address: configuration });
  const row = rowOf(page, 'Warehouse');
  await row.getByRole('button').focus();
  await page.keyboard.press('Enter');
  await page.getByRole('menuitem', { name: 'Connect', exact: true }).waitFor();
  // The second Enter picks "Connect" without an arrow key, so the open menu must have put the
  // focus there.
  await page.keyboard.press('Enter');
  await row.getByText('Connected', { exact: true }).waitFor();

  await row.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Disconnect' }).click();
  await row.getByText('Disconnected by user.').waitFor();
});

test('whoever gives up another log-in to a connected system can still disconnect it', async () => {
  const { page } = await openClient({ recorders: ['warehouse'], address: configuration });
  const { Warehouse: id = '' } = await listIds(page);
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  const row = rowOf(page, 'Warehouse');
  await row.getByText('Connected', { exact: true }).waitFor();
  await askForPassword(page, id);
  // Giving up the dialog must leave the existing connection and its menu as they were.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await row.getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Disconnect' }).click();
  await row.getByText('Disconnected by user.').waitFor();
});

test('a page that could not be loaded says so, and comes with another try', async () => {
  const { page } = await openClient({ recorders: ['warehouse'] });
  await rowOf(page, 'Warehouse').waitFor();
  const script = '**/advanced/pageClient-*.js';
  // The script is fetched when its page is first asked for, so the refusal has to be set up before
  // the click.
  await page.route(script, (route) => route.fulfill({ status: 503 }));
  await page.getByRole('treeitem', { name: 'Client Settings' }).click();
  await page.getByText('The page could not be loaded.').waitFor();
  // Lifted before the next try, which has to fetch the script again and not settle for the failure
  // it had.
  await page.unroute(script);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.locator('.pageClient').waitFor();
});
