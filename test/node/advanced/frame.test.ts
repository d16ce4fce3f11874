import { expect, test } from 'vitest';
import { openClient } from './openClient';

test('a page without systems ends on their empty list, and offers no mode that needs one', async () => {
  const { page } = await openClient({ recorders: [] });
  await page.locator('#live').waitFor({ state: 'hidden' });
  await page.locator('#search').waitFor({ state: 'hidden' });
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  expect(await page.title()).toBe('Tandrel Web Client Advanced Interface -');
});
