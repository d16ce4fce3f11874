/*
 * Brings a live page to a known load: a fixed list of depot cameras is attached panel by panel
 * through messages published in the page. The depot must be loaded by then, because attachCamera
 * looks each camera up in the client's state.
 */
import type { Page } from 'playwright';
import { cameraIds, cameras } from '../../../demo/site/depot/cameras';
import { waitFor } from '../../../test/node/engines/waitFor';
import { publish } from '../ClientSite';

const PANELS = 16;

/** The two that move mechanically come first. */
export const steered = [cameraIds.yard, cameraIds.fence] as const;
/**
 * Without the steered ones, which would otherwise take two panels each.
 */
const others = cameras.filter(({ id, disabled }) => !disabled && !steered.some((moving) => moving === id));
const shown = [...steered, ...others.map(({ id }) => id)].slice(0, PANELS);

export const attachCamera = (page: Page, panel: number, id: number): Promise<unknown> =>
  page.evaluate(`KZ.publish('attachItemPanel', ${panel}, KZ.controller.state.serversInfo
    .flatMap(({ instance }) => instance.cameras).find((camera) => camera.id == ${id}))`);

/** Fills all panels with cameras of the depot, and waits until most of them play. */
export async function showDepot(page: Page): Promise<void> {
  await publish(page, 'modeChange', 'live');
  await page.locator(`#layout${PANELS}`).click();
  for (const [panel, id] of shown.entries()) await attachCamera(page, panel, id);
  // More than 8 of 16, so nine panels with video are enough.
  await waitFor('video', async () => (await page.locator('.VideoPanel.hasVideo').count()) > PANELS / 2);
}
