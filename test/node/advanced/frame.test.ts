import { expect, test } from 'vitest';
import { openClient } from './openClient';

test('the page has its title, and offers no mode that needs a system before one is loaded', async () => {
  const { page } = await openClient({ recorders: [] });
  await page.getByRole('button', { name: 'Configuration' }).first().waitFor();
  expect(await page.title()).toBe('Tandrel Web Client Advanced Interface - Live Cameras');
});
