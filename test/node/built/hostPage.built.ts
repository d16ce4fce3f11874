/** Does with the built browser client what a host page does that has its video pushed: by itself, the client polls. */
import type { Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { build } from './build';

const DEPOT = '2';

/** Gives the client's web service a connected socket, lets panels decode H.264, and has them show their cameras anew. */
async function connectSocket(page: Page, client: string): Promise<void> {
  await page.addScriptTag({ url: new URL('scripts/kzweb2.js', client).href });
  await page.evaluate(`new Promise((resolve, reject) => {
    const { service, localStorageInfo } = KZ.controller.state;
    localStorageInfo.settings.videoPanel.useSoftwareDecoding = true;
    service.websocket = new KZWEB2.WebSocketHandler(service);
    service.websocket.getConfig((status, config) => {
      if (status.success) service.websocket.init(resolve, config);
      else reject(new Error(status.errorText));
    });
  }).then(() => {
    for (const [panel, item] of KZ.controller.state.currentPanelItems.items.entries())
      KZ.publish('attachItemPanel', panel, item, true);
  })`);
}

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
