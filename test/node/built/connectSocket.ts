import type { Page } from 'playwright';

/** Gives the client's web service a connected socket, lets panels decode H.264, and has them show their cameras anew. */
export async function connectSocket(page: Page, client: string): Promise<void> {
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
