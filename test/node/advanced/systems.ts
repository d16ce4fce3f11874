import type { Page } from 'playwright';
import { expect } from 'vitest';
import { writeAddress } from '../../../www/scripts/advanced/address/writeAddress';

/** What is known of the systems on a page of the browser client, as its own scripts would ask for it. */

/** Opens the list of systems for those who want to stay there, also when live video could be had. */
export const configuration = `#${writeAddress({ mode: 'configuration', sidebar: 'cameras' })}`;

const entries = 'globalThis.KZ?.controller?.state.serversInfo ?? []';

/** The names of the systems whose cameras are there, in the order of the list. */
export const listLoaded = (page: Page): Promise<string[]> =>
  page.evaluate(
    `(${entries}).filter((entry) => entry.instance.loaded).map((entry) => entry.instance.server.name)`,
  );

/** Every system by its name, with its id. */
export async function listIds(page: Page): Promise<Record<string, string>> {
  await expect.poll(() => page.evaluate(`(${entries}).length`)).toBeGreaterThan(0);
  return page.evaluate(
    `Object.fromEntries((${entries}).map(({ instance: { server } }) => [server.name, server.id]))`,
  );
}

/** Says something on the page's message bus. */
export const publish = (page: Page, name: string, ...args: unknown[]): Promise<unknown> =>
  page.evaluate(`globalThis.KZ.publish(...${JSON.stringify([name, ...args])})`);

/** Leads to a page of the configuration, once that has loaded and listens. */
export async function openConfigPage(page: Page, ...named: [name: string, systemId?: string]): Promise<void> {
  await page.locator('#configPage .pageContainer').first().waitFor();
  await publish(page, 'loadConfigPage', ...named);
}

/** Leaves choices for the next start, as an earlier visit does. */
export const storeChoices = (page: Page, choices: object): Promise<unknown> =>
  page.evaluate(`localStorage.setItem('updateLocalStorage', ${JSON.stringify(JSON.stringify([choices]))})`);

export const askForPassword = (page: Page, id: string): Promise<unknown> =>
  publish(page, 'displayLoginCredentialsDialog', '10.0.0.7', 80, id);

/** Answers the question for a user name and a password. */
export async function typeLogin(page: Page, username: string, password: string): Promise<void> {
  const dialog = page.getByRole('dialog', { name: 'Log In' });
  await dialog.getByLabel('Username').fill(username);
  await dialog.getByLabel('Password').fill(password);
  await dialog.getByRole('button', { name: 'OK' }).click();
}

/** Reloads a page whose address says what it shows: that is written by a timer, which is due within 4 ms of the change. */
export async function reloadAsShown(page: Page): Promise<void> {
  await page.evaluate('new Promise((written) => setTimeout(written, 4))');
  await page.reload();
}
