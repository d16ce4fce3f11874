import type { Page } from 'playwright';

type Place = { x: number; y: number };
type Touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Place[]) => Promise<unknown>;

/** Touches the page as a finger does, which may scroll it, unlike a mouse. */
export async function withFinger(page: Page, use: (touch: Touch) => Promise<void>): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  await use((type, ...touchPoints) => devTools.send('Input.dispatchTouchEvent', { type, touchPoints }));
  await devTools.detach();
}
