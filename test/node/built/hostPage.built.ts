/** Does with the built browser client what a host page does that has its video pushed: by itself, the client polls. */
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { build } from './build';
import { connectSocket } from './connectSocket';

const DEPOT = '2';

test('panels show pushed video: H.264 where the browser decodes it, and else JPEG', async () => {
  const demo = await DemoService.start({ version: '9.5.0.0' });
  onTestFinished(() => demo.stop());
  const page = await build.browser.newPage({ viewport: { width: 1440, height: 900 } });
  onTestFinished(() => page.close());
  const { frontDoor, loadingDock } = cameraIds;
  const client = demo.url + pages.advanced;
  await page.goto(`${client}#${writeCameraAddress(DEPOT, [frontDoor, loadingDock])}`);
  for (const name of ['Panel 1, Front Door', 'Panel 2, Loading Dock']) {
    await page.getByRole('group', { name }).waitFor();
  }
  await connectSocket(page, client);

  await expect.poll(() => page.locator('.VideoPanel.hasVideo').count(), { timeout: 30_000 }).toBe(2);
  const topics = demo.brokerSockets().flatMap(({ subscriptions }) => subscriptions.map(({ topic }) => topic));
  expect(topics.filter((topic) => topic.startsWith('video')).sort()).toEqual([
    `videoH264.${frontDoor}.${DEPOT}`,
    `videoJPEG.${loadingDock}.${DEPOT}`,
  ]);
});
