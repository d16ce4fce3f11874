/** Two people share a desktop browser, as at the change of shifts. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import {
  connect,
  dialog,
  logIn,
  openAfresh,
  PATIENCE,
  panel,
  row,
  seeConnected,
  seePicture,
  serveClient,
  system,
} from './browserClient';
import { button, KEEPER, type Login, OPERATOR } from './user';

/** Known to the web service alone. */
const NIGHT_WATCH: Login = { username: 'nightwatch', password: 'low tide 4' };

const question = (page: Page) => dialog(page, 'Log in to North Gate');

/** On the page that the web service serves for that. */
async function enterService(page: Page, { username, password }: Login): Promise<void> {
  await page.getByLabel('Username').fill(username);
  await page.getByLabel('Password').fill(password);
  await button(page, 'Log in').click();
}

test('whoever logs in after somebody else gets the screen, but none of their log-ins to recorders, in any window', async () => {
  const { demo, address } = await serveClient({ recorders: ['northGate'], serviceLogin: 'qdm' });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 } });
  await enterService(page, OPERATOR);
  await connect(page, 'North Gate');
  await logIn(question(page), OPERATOR);
  await seeConnected(page, 'North Gate');
  await button(page, 'Live').click();
  await row(page, 'Front door').dblclick();
  await seePicture(panel(page, 1, 'Front door'));

  // It stays where it is when the log-in ends, since somebody works there.
  const other = await page.context().newPage();
  await other.goto(address);
  await other.locator('#configuration').click();
  await seeConnected(other, 'North Gate');

  await page.context().clearCookies();
  await other.getByText('Your log-in has ended.').waitFor(PATIENCE);
  await enterService(page, NIGHT_WATCH);
  await question(page).waitFor(PATIENCE);
  await system(other, 'North Gate').getByText('Not Connected.').waitFor(PATIENCE);
  // The first window went without a log-in, and so its own session is left to end by itself.
  await expect.poll(() => demo.openLogins().recorder, PATIENCE).toBe(1);

  await logIn(question(page), KEEPER);
  await seePicture(panel(page, 1, 'Front door'));
});
