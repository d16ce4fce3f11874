/** Looks after a recorder with the built browser client, and leaves no trace of who has done it. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { findSecrets } from '../../findSecrets';
import { STORED } from '../advanced/stored';
import { connect, dialog, openAfresh, PATIENCE, panel, row, seeMoving,  seeConnected, serveClient, system } from './browserClient';
import { checkAccessibility } from './checkAccessibility';
import { button, type Login, title } from './user';

const NORTH_GATE = 1;

const ADMINISTRATOR: Login = { username: 'admin', password: 'gate & key 7' };
const GUEST: Login = { username: 'Tom & <b>Jerry', password: 'cheese; 42%' };

const until = (look: () => unknown) => expect.poll(look, PATIENCE);

async function logIn(page: Page, { username, password }: Login, name = 'North Gate'): Promise<void> {
  await connect(page, name);
  const asked = dialog(page, `Log in to ${name}`);
  await asked.getByLabel('Username').fill(username);
  await asked.getByLabel('Password').fill(password);
  await asked.getByRole('button', { name: 'OK' }).click();
  await seeConnected(page, name);
}

/** Makes an account that may watch one camera. */
async function addGuest(page: Page): Promise<void> {
  await row(page, 'Users').click();
  await button(page, 'New').click();
  await page.getByLabel('User name').fill(GUEST.username);
  await page.getByLabel('Password', { exact: true }).fill(GUEST.password);
  await page.getByLabel('Confirm password').fill(GUEST.password);
  await page.getByLabel('User group').selectOption('New User Group...');
  await page.getByLabel('Group name').fill('Guests');
  await row(page, 'Configuration').press('Space'); // who may configure sees every camera
  await row(page, 'Back door').press('Space');
  await checkAccessibility(page);
  await button(page, 'Apply').click();
  await page.getByRole('row').filter({ hasText: GUEST.username }).waitFor();
}

test('x', async () => {
  const { demo, address } = await serveClient({ recorders: ['northGate'], longSessionIds: true });
  demo.setPassword(NORTH_GATE, ADMINISTRATOR.username, ADMINISTRATOR.password);
  const viewport = { width: 1440, height: 900 };
  const page = await openAfresh(address, { viewport });
  await logIn(page, ADMINISTRATOR);

  await row(page, 'System').click();
  const name = page.getByLabel('System name');
  await name.fill('Gate & Yard');
  await checkAccessibility(page);
  demo.answerOne({ path: urls.systemInfo, method: 'POST' }, { body: { success: false, errorText: 'Not now' } });
  await button(page, 'Apply').click();
  await page.getByRole('alertdialog').getByText('Not now').waitFor();
  await checkAccessibility(page);
  await page.screenshot({ path: '/tmp/shotsJ/a1.png' });
  await button(page, 'OK').click();
  await row(page, 'North Gate').waitFor();
  expect(demo.changes()).toEqual([]);
  expect(await name.inputValue()).toBe('Gate & Yard');
  await button(page, 'Apply').click();
  await row(page, 'Gate & Yard').waitFor();
  console.log(demo.changes());
  await addGuest(page);
  await page.screenshot({ path: '/tmp/shotsJ/a2.png' });
  console.log(JSON.stringify(demo.changes()));
  await row(page, 'System Log-ins').click();
  await system(page, 'Gate & Yard').click();
  await page.getByLabel('Log in with this username and password').check();
  await page.getByLabel('Username').fill(GUEST.username);
  await page.getByRole('textbox', { name: 'Password' }).fill(GUEST.password);
  await checkAccessibility(page);
  await page.screenshot({ path: '/tmp/shotsJ/a3.png' });
  await button(page, 'Apply').click();
  await row(page, 'Users').waitFor({ state: 'detached' });
  await button(page, 'Live').click();
  await seeMoving(panel(page, 1, 'Front door'));
  console.log(await page.locator('body').ariaSnapshot());
  await page.screenshot({ path: '/tmp/shotsJ/a4.png' });
  for (const left of [page]) {
    const inputs = await left.evaluate<string[]>(`[...document.querySelectorAll('input')].map(({ value }) => value)`);
    console.log(findSecrets([await left.content(), ...inputs, await left.evaluate<string>(STORED)].join('\n'), demo.secrets().filter((s) => s.length > 6)));
  }
});
