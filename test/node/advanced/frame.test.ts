/*
 * Drives the page in a browser to check its frame: which mode buttons stay hidden when no system
 * is listed, and whether the tool bar fits into its window. Each test opens a client of its own
 * and shares nothing with the other.
 */
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { openClient } from './openClient';
import { waitLong } from './waitLong';

test('a page without systems ends on their empty list, and offers no mode that needs one', async () => {
  const { page } = await openClient({ recorders: [] });
  // The reload lets the scripts of the page start under the installed clock.
  await page.clock.install();
  await page.reload();
  await waitLong(page.locator('#configuration[aria-pressed=true]'));
  await page.locator('#live').waitFor({ state: 'hidden' });
  await page.locator('#search').waitFor({ state: 'hidden' });
  expect(await page.title()).toBe('Tandrel Web Client Advanced Interface -');
});

test('the whole tool bar is in the window, also with long words and in a small one', async () => {
  const { page } = await openClient({
    address: `#${writeCameraAddress('2', [cameraIds.frontDoor])}`,
    browser: { locale: 'ru', viewport: { width: 1440, height: 800 } },
  });
  // Pixels by which the content is wider than the bar: content of 930 in a bar of 900 gives 30,
  // and 0 means that all of it fits.
  const beyond = () =>
    page.evaluate(
      `(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)(document.getElementById('Toolbar'))`,
    );
  for (const width of [1440, 900]) {
    await page.setViewportSize({ width, height: 800 });
    for (const id of ['live', 'search', 'ThumbnailMode']) {
      await page.locator(`#${id}`).click();
      await page.locator(`#${id}[aria-pressed=true]`).waitFor();
      await expect.poll(beyond).toBe(0);
    }
  }
});
