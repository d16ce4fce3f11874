import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { checkAccessibility } from '../built/checkAccessibility';
import { openClient } from './openClient';
import { listIds, publish } from './systems';

const panel = (page: Page, number: number) =>
  page.getByRole('group', { name: `Panel ${number}`, exact: true });
const cameraRow = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** What the panels say, from the first to the last that is seen. */
const seen = (page: Page) => page.locator('.VideoPanel:visible span:not(.glyph)').allTextContents();

test('cameras go into panels by mouse and keyboard, change places there and fill the room', async () => {
  const { page } = await openClient({ recorders: ['depot'] });
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.getByRole('button', { name: 'Live' }).click();
  await expect.poll(() => seen(page)).toEqual(['drag camera here']);
  await page.getByRole('button', { name: '4 panels' }).click();

  await cameraRow(page, 'Loading Dock').dragTo(panel(page, 2));
  await cameraRow(page, 'Main Gate').press('Enter');
  const empty = 'drag camera here';
  await expect.poll(() => seen(page)).toEqual(['Main Gate', 'Loading Dock', empty, empty]);
  expect(await page.locator('.Camera.selected').allInnerTexts()).toHaveLength(2);

  await panel(page, 2).dragTo(panel(page, 1));
  await panel(page, 2).dragTo(panel(page, 4));
  await expect.poll(() => seen(page)).toEqual(['Loading Dock', empty, empty, 'Main Gate']);

  await panel(page, 4).dblclick();
  await expect.poll(() => seen(page)).toEqual(['Main Gate']);
  await cameraRow(page, 'Reception').dblclick();
  await expect.poll(() => seen(page)).toEqual(['Reception']);
  await panel(page, 4).press('Enter');
  await expect.poll(() => seen(page)).toEqual(['Loading Dock', empty, empty, 'Reception']);

  await checkAccessibility(page);

  await publish(page, 'logoutServer', id);
  await expect.poll(() => seen(page)).toEqual([empty, empty, empty, empty]);
});
