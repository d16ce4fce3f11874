import type { Locator } from 'playwright';
import { expect } from 'vitest';

/**
 * Waits for what a page shows only after a long while, which passes faster there. Its `clock` must be installed by then.
 * @param step milliseconds that pass at a time. With many, a request may count as unanswered on a busy machine.
 */
export async function waitLong(awaited: Locator, step = 1000): Promise<void> {
  const look = async () => {
    await awaited.page().clock.fastForward(step);
    return awaited.isVisible();
  };
  await expect.poll(look).toBe(true);
}
