import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { openClient } from './openClient';

test('a page without systems ends on their empty list, and offers no mode that needs one', async () => {
  const { page } = await openClient({ recorders: [] });
  await page.locator('#live').waitFor({ state: 'hidden' });
  await page.locator('#search').waitFor({ state: 'hidden' });
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  expect(await page.title()).toBe('Tandrel Web Client Advanced Interface -');
});

test('long words leave the whole tool bar in the window', async () => {
  const { page } = await openClient({
    address: `#${writeCameraAddress('2', [cameraIds.frontDoor])}`,
    browser: { locale: 'ru', viewport: { width: 1440, height: 800 } },
  });
  await page.getByRole('button', { name: 'Поиск' }).waitFor();
  for (const mode of ['live', 'search']) {
    await page.locator(`#${mode}`).click();
    await page.locator(`#${mode}[aria-pressed=true]`).waitFor();
    const endOfBar = async () => {
      const lastButton = await page.locator('#Toolbar button:visible').last().boundingBox();
      return (lastButton?.x ?? 0) + (lastButton?.width ?? 0);
    };
    await expect.poll(endOfBar).toBeLessThanOrEqual(1440);
  }
});
