/** Looks after a web service with several recorders as a phone does, from adding it to deleting it. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { seeMoving } from '../witness';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { findLeaks } from './findLeaks';
import { button, OPERATOR, saveLogin, title } from './user';

/**
 * Finds the entry by the exact name on its button. Text alone would also match an entry that
 * merely contains the name.
 */
const row = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByRole('button', { name, exact: true }) });
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });

test('a web service is added, used, moved and deleted', async () => {
  // With `wantsAll: false` the recorders are added but not switched on, which is why the first
  // thing to see is "Disabled".
  const { demo, device, page } = await addDemo(
    build,
    { recorders: ['northGate', 'campus'], road: { leadsToHttps: 302 } },
    { wantsAll: false, platform: 'iOS' }, // others can't open a secure connection to an address in numbers
  );
  await row(page, 'Campus').getByText('Disabled', { exact: true }).waitFor();
  await checkAccessibility(page);

  await box(page, 'Campus').click();
  await row(page, 'Campus').getByText('Connected', { exact: true }).waitFor();

  // Unlike Campus, this recorder asks for a log-in when it is switched on. A wrong password must
  // be told apart from other failures, and must not bar the second try, which starts from the page
  // of the server.
  await box(page, 'North Gate').click();
  await saveLogin(page, 'North Gate', { ...OPERATOR, password: 'wrong' });
  await row(page, 'North Gate').getByText('Login Failed (Invalid Credentials)').waitFor();
  await button(page, 'North Gate').click();
  await button(page, 'Login').click();
  await saveLogin(page, 'North Gate', OPERATOR);
  await title(page, 'North Gate').waitFor();
  await page.getByText('Connected', { exact: true }).waitFor();
  await checkAccessibility(page);
  await button(page, 'Back').click();

  await button(page, 'Menu').click();
  await page.getByRole('navigation').getByText('Cameras', { exact: true }).click();
  await title(page, 'Cameras').waitFor(); // the page before it has a filter, too
  // A part of the name in small letters must do. It leaves two of the 121 cameras, and the exact
  // name below picks one of them.
  await page.getByLabel('Filter', { exact: true }).fill('science block ent');
  await page.getByText('Displaying 2 of 121 cameras.').waitFor();
  await checkAccessibility(page);
  await button(page, 'Science Block Entrance, small').click();
  await title(page, 'Live').waitFor();

  const outside = await demo.openAddress('https');
  // The client learns both addresses while the first one still answers, hence the reload in
  // between. Once that one is silent, the video after the next reload can only come by way of the
  // external address.
  demo.setAddresses({ internal: [demo.url], external: outside });
  await page.reload();
  await seeMoving(page, 'Science Block Entrance, small');
  demo.setRoad({ isSilent: true }); // as an address at home, from elsewhere
  await page.reload();
  await seeMoving(page, 'Science Block Entrance, small');

  const moved = await demo.openAddress();
  await button(page, 'Menu').click();
  await button(page, 'Manage Servers').click();
  await button(page, 'Campus').click();
  await button(page, 'Address').click();
  await button(page, 'Edit').click();
  await page.getByRole('dialog').getByLabel('Address', { exact: true }).fill(new URL(moved).host);
  await button(page, 'OK').click();
  await row(page, 'Campus').getByText('Connected', { exact: true }).waitFor();
  // "Connected" alone could still be the state from before the change. The new host in the same
  // entry shows which address is in use.
  await row(page, 'Campus').getByText(new URL(moved).host).waitFor();

  // Deleting starts from one recorder but takes its whole web service along, so the client ends
  // where a first run begins.
  await button(page, 'Campus').click();
  await button(page, 'Delete').click();
  await page.getByText('This action will remove 4 servers.').waitFor();
  await button(page, 'Remove').click();
  await title(page, 'Get Started').waitFor();
  expect(device.crashes).toEqual([]);
});

// The second address brings a path and a fragment, which mustn't keep the client from finding the
// service.
test.each([
  { what: 'plain HTTP', typed: (host: string) => `http://${host}` },
  { what: 'what a desktop shows', typed: (host: string) => `http://${host}/advanced.web#live` },
])(
  'who types $what for a site that wants HTTPS gets there, and no secret goes in the clear',
  async ({ typed }) => {
    const { demo, device, page } = await addDemo(
      build,
      {
        recorders: ['northGate'],
        longSessionIds: true,
        anyOrigin: true,
        road: { leadsToHttps: 302 },
      },
      { login: OPERATOR, typed },
    );
    await row(page, 'North Gate').getByText('Connected', { exact: true }).waitFor();
    // Connects once more, this time from what was stored instead of what was typed. The requests
    // of both starts are looked through below.
    await page.reload();
    await seeMoving(page, 'Front door');
    // The colon matters: without it, "https:" would match as well. Some requests in the clear are
    // expected, since the typed address leads to HTTPS by a redirect, but none may carry a secret.
    const inTheClear = demo.requests().filter(({ origin }) => origin.startsWith('http:'));
    expect(findLeaks(inTheClear, demo, OPERATOR)).toEqual([]);
    expect(device.crashes).toEqual([]);
  },
);
