/*
 * Tests the panels of live video in a browser: paging, swapping, zooming, picture quality, and
 * what remains after a log-out or an outage. `openFourPanels` gives each test the same start, four
 * filled panels of one recorder, and hands over their names as `first`. `seen` reads the
 * application's own state for the visible panels, so results are lists of names in panel order.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { checkAccessibility } from '../built/checkAccessibility';
import { openClient } from './openClient';
import { listIds, publish, reloadAsShown } from './systems';

/**
 * Counts from 1, as a user would, while `nth` counts from 0.
 */
const panel = (page: Page, number: number) => page.locator('.VideoPanel').nth(number - 1);
const layoutButton = (page: Page, count: number) =>
  page.getByRole('button', { name: count === 1 ? '1 panel' : `${count} panels`, exact: true });

/** The names of what the panels show that can be seen; nothing for an empty one. */
const seen = (page: Page): Promise<string[]> =>
  page.evaluate(`[...document.querySelectorAll('.VideoPanel')].flatMap((node, panel) =>
    node.offsetWidth > 0 ? KZ.controller.state.currentPanelItems.items[panel].name ?? '' : [])`);

/** Live video with the cameras of one system, in four panels. */
async function openFourPanels() {
  const { page, demo } = await openClient({ recorders: ['depot'] });
  const { 'Harbour Depot': id = '' } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.locator('#live').click();
  await layoutButton(page, 4).click();
  // Empty names are dropped before counting, so `first` is read only when all four panels have a
  // camera.
  await expect.poll(async () => (await seen(page)).filter(Boolean).length).toBe(4);
  return { page, demo, id, first: await seen(page) };
}

test('a layout is filled with cameras and pages on, and its panels change places and zoom', async () => {
  const { page, first } = await openFourPanels();
  // Pressing the current layout again pages on to the next cameras.
  await layoutButton(page, 4).click();
  const second = await seen(page);
  // Two pages of four make 8 different names only if no camera is repeated.
  expect(new Set([...first, ...second]).size).toBe(8);
  await panel(page, 2).dragTo(panel(page, 3));
  // Panels 2 and 3 trade places: a, b, c, d becomes a, c, b, d.
  const swapped = [0, 2, 1, 3].map((index) => second[index]);
  await expect.poll(() => seen(page)).toEqual(swapped);

  await panel(page, 4).dblclick();
  await expect.poll(() => seen(page)).toEqual([swapped[3]]);
  // From a zoomed panel, the same button leads back to the four as they were instead of paging on.
  await layoutButton(page, 4).click();
  await expect.poll(() => seen(page)).toEqual(swapped);
  await layoutButton(page, 1).click();
  await expect.poll(() => seen(page)).toEqual([swapped[0]]);
});

test('pictures come as the cameras make them until the user lowers the quality or the size', async () => {
  const { page, demo } = await openFourPanels();
  const asked = () => {
    // Takes the latest picture request. Before the first one, both values are undefined, so the
    // polls simply go on.
    const { format, q } = Object.fromEntries(demo.requests(urls.video).at(-1)?.query ?? []);
    return [format, q];
  };
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await expect.poll(asked).toEqual(['jpeg', undefined]);
  await press('Lower quality');
  await expect.poll(asked).toEqual(['transcodedJpeg', '6']);
  await press('Raise quality');
  await expect.poll(asked).toEqual(['jpeg', undefined]);
  // A smaller size also needs transcoding, but leaves the quality alone: `q` is 7 here, against 6
  // after "Lower quality".
  await press('Lower size');
  await expect.poll(asked).toEqual(['transcodedJpeg', '7']);
  await reloadAsShown(page); // which keeps the size
  await expect.poll(asked).toEqual(['transcodedJpeg', '7']);
});

test('live video comes back as it was, except for what a log-out has taken', async () => {
  const { page, id, first } = await openFourPanels();
  await checkAccessibility(page);
  await page.locator('#search').click();
  // One visible panel without a camera: an empty one gives an empty name, not a shorter list.
  await expect.poll(() => seen(page)).toEqual(['']);
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(first);
  // Takes the cameras but not the layout, so four empty panels remain.
  await publish(page, 'logoutServer', id);
  await expect.poll(() => seen(page)).toEqual(['', '', '', '']);
});

test('panels tell how their cameras are, also after the web service was away', async () => {
  const { page, demo, id } = await openFourPanels();
  const gate = panel(page, 1);
  // The first panel has to be showing this very camera, or the text would never appear in it.
  await demo.setCameraStatus(id, cameraIds.frontDoor, { loss: true });
  await gate.getByText('VIDEO LOSS').waitFor();
  demo.setOffline(true);
  // The loss ends while the service is offline, so the page has to catch up on the camera's state
  // once it is back.
  await demo.setCameraStatus(id, cameraIds.frontDoor, { loss: false });
  demo.setOffline(false);
  await gate.getByText('VIDEO LOSS').waitFor({ state: 'hidden' });
});
