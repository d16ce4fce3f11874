import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { DemoService } from '../demo/DemoService';
import { waitFor } from '../test/node/engines/waitFor';
import { urls } from '../www/scripts/api-v2/head/urls';

export const PRESSES = 20;

/**
 * Presses again and again where the pointer is, which steers a camera. Gives the most milliseconds that a command has taken to leave.
 *
 * @param pause milliseconds between two presses
 */
export async function findSlowestPress(page: Page, demo: DemoService, pause = 0): Promise<number> {
  demo.forgetRequests();
  const times: number[] = [];
  for (let press = 0; press < PRESSES; press++) {
    const commands = () => demo.requests(urls.ptz).slice(2 * press);
    const pressedAt = Date.now();
    await page.mouse.down();
    const { time } = await waitFor('the move', () => commands()[0]);
    times.push(time - pressedAt);
    await page.mouse.up();
    await waitFor('the stop', () => commands()[1]?.endedAt);
    await sleep(pause);
  }
  return Math.max(...times);
}
