import type { Locator } from 'playwright';
import { expect } from 'vitest';

/** Waits for what a page shows only after a long while, which passes faster there. Its `clock` must be installed by then. */
export async function waitLong(awaited: Locator): Promise<void> {
  const look = async () => {
    await awaited.page().clock.fastForward(1000);
    return awaited.isVisible();
  };
  await expect.poll(look).toBe(true);
}
