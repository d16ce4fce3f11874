import { escapeRegExp } from 'es-toolkit';
import type { Page } from 'playwright';

// What a user sees and does. The page's policy forbids scripts that are given as text, so all waiting is by locators.

export type Login = { username: string; password: string };

/** Known to the recorder `northGate`, and to the Tessaly Manager. */
export const OPERATOR: Login = { username: 'operator', password: 'pä ss&1' };

/** May also set up the cameras of `northGate`. */
export const KEEPER: Login = { username: 'keeper', password: 'läns "2" \\' };

export const title = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** A panel of the live page, which is named by its camera and, after a comma, by what that reports. */
export const panel = (page: Page, camera: string) =>
  page.getByRole('main').getByRole('button', { name: new RegExp(`^${escapeRegExp(camera)}(,|$)`) });

export async function enterAddress(page: Page, address: string): Promise<void> {
  await page.getByLabel('Address', { exact: true }).fill(address);
  await button(page, 'NEXT').click();
}

async function enterLogin(page: Page, { username, password }: Login): Promise<void> {
  await page.getByLabel('Username', { exact: true }).fill(username);
  await page.getByLabel('Password', { exact: true }).fill(password);
}

/** In the form for a new web service. */
export async function logIn(page: Page, login: Login): Promise<void> {
  await enterLogin(page, login);
  await button(page, 'LOGIN').click();
}

/** On the page that opens for the log-in to a single recorder. */
export async function saveLogin(page: Page, recorder: string, login: Login): Promise<void> {
  await title(page, recorder).waitFor();
  await enterLogin(page, login);
  await button(page, 'Save').click();
}

/**
 * Opens a page by its entry in the drawer. Until its scripts have come, the page before stays, and may have buttons of
 * the same names.
 */
export async function openPage(page: Page, name: string, heading = name): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, name).click();
  await title(page, heading).waitFor();
}

/** Shows a camera live. */
export async function pick(page: Page, camera: string): Promise<void> {
  await openPage(page, 'Cameras');
  await button(page, camera).click();
  await title(page, 'Live').waitFor();
}

export async function chooseLayout(page: Page, layout: string): Promise<void> {
  await button(page, 'Change Layout').click();
  await title(page, 'Layouts').waitFor();
  await button(page, layout).click();
  await title(page, 'Live').waitFor();
}

export async function openSettings(page: Page, area: string): Promise<void> {
  await openPage(page, 'Configuration');
  await button(page, area).click();
}

/** Answers the question as well. The page is loaded anew a moment later. */
export async function resetAllData(page: Page): Promise<void> {
  await openSettings(page, 'APPLICATION');
  await button(page, 'Reset All Data').click();
  await button(page, 'Yes').click();
}
