import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { checkAccessibility } from '../built/checkAccessibility';
import { openClient } from './openClient';
import { listIds, publish } from './systems';

const EMPTY = 'drag camera here';

const panel = (page: Page, number: number) =>
  page.getByRole('group', { name: `Panel ${number}`, exact: true });
const cameraRow = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const layoutButton = (page: Page, count: number) =>
  page.getByRole('button', { name: count === 1 ? '1 panel' : `${count} panels`, exact: true });

/** What the panels say, from the first to the last that is seen. */
const seen = (page: Page) => page.locator('.VideoPanel:visible span:not(.glyph)').allTextContents();

/** Live video with the cameras of one system, and four panels for them. */
async function openFourPanels() {
  const { page } = await openClient({ recorders: ['depot'] });
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.getByRole('button', { name: 'Live' }).click();
  await layoutButton(page, 4).click();
  await expect.poll(() => seen(page)).toEqual([EMPTY, EMPTY, EMPTY, EMPTY]);
  return { page, id };
}

test('cameras go into panels by mouse and keyboard, and change places there', async () => {
  const { page } = await openFourPanels();
  await cameraRow(page, 'Loading Dock').dragTo(panel(page, 2));
  await cameraRow(page, 'Main Gate').press('Enter');
  await expect.poll(() => seen(page)).toEqual(['Main Gate', 'Loading Dock', EMPTY, EMPTY]);
  expect(await page.locator('.Camera.selected').count()).toBe(2);

  await panel(page, 2).dragTo(panel(page, 1));
  await panel(page, 2).dragTo(panel(page, 4));
  await expect.poll(() => seen(page)).toEqual(['Loading Dock', EMPTY, EMPTY, 'Main Gate']);

  await panel(page, 4).dblclick();
  await expect.poll(() => seen(page)).toEqual(['Main Gate']);
  await cameraRow(page, 'Reception').dblclick();
  await expect.poll(() => seen(page)).toEqual(['Reception']);
  await panel(page, 4).press('Enter');
  await expect.poll(() => seen(page)).toEqual(['Loading Dock', EMPTY, EMPTY, 'Reception']);
});

test('live video comes back as it was, except for what a smaller layout or a log-out has taken', async () => {
  const { page, id } = await openFourPanels();
  for (const name of ['Main Gate', 'Reception']) await cameraRow(page, name).press('Enter');
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Search' }).click();
  await expect.poll(() => seen(page)).toEqual(['No Camera']);
  await page.getByRole('button', { name: 'Live' }).click();
  await expect.poll(() => seen(page)).toEqual(['Main Gate', 'Reception', EMPTY, EMPTY]);

  await layoutButton(page, 1).click();
  await layoutButton(page, 4).click();
  await expect.poll(() => seen(page)).toEqual(['Main Gate', EMPTY, EMPTY, EMPTY]);
  await publish(page, 'logoutServer', id);
  await expect.poll(() => seen(page)).toEqual([EMPTY, EMPTY, EMPTY, EMPTY]);
});
