import type { Locator, Page } from 'playwright';

/** An administration page; that of a camera also wants to know which one. */
export type Named = { page: string; camera?: string };

/**
 * Opens a page, as the tree of pages does.
 * @param recorder unless the page is about all of them
 */
export async function openPage(
  page: Page,
  { page: name, camera }: Named,
  recorder?: number,
): Promise<Locator> {
  await page.evaluate(`(() => {
    const systems = KZ.controller.state.serversInfo.map(({ instance }) => instance);
    const system = systems.find(({ server }) => server.id === '${recorder}');
    const camera = system?.cameras.find(({ id }) => String(id) === '${camera}');
    const device = system?.devices.find(({ cameraInfo }) => cameraInfo.some(({ id }) => id === '${camera}'));
    KZ.publish('loadConfigPage', '${name}', system?.server.id, camera && [device, camera]);
  })()`);
  const opened = page.locator(`.${name}:not([hidden])`);
  await opened.waitFor();
  return opened;
}
