import type { Page } from 'playwright';

type Place = { x: number; y: number };
type Touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Place[]) => Promise<unknown>;

/** Milliseconds between two touches that are sent together, as the page reads them: a busy machine makes no hand slow. */
const STEP = 16;

/** Touches the page as a finger does, which may scroll it, unlike a mouse. */
export async function withFinger(page: Page, use: (touch: Touch) => Promise<void>): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  let time = 0;
  await use((type, ...touchPoints) => {
    time = Math.max(Date.now(), time + STEP);
    return devTools.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: time / 1000 });
  });
  await devTools.detach();
}

/**
 * Sends all touches together: a finger that waited for each answer would rest where it began, and that is a hold. It rests at the
 * end: after a push, Chromium makes no click of the next tap, for up to two seconds.
 */
export const dragWithFinger = (page: Page, from: Place, to: Place): Promise<void> =>
  withFinger(page, async (touch) => {
    const way = [0.1, 0.2, 0.4, 0.6, 0.8, 1, 1, 1, 1, 1, 1].map((share) => ({
      x: from.x + (to.x - from.x) * share,
      y: from.y + (to.y - from.y) * share,
    }));
    await Promise.all([
      touch('touchStart', from),
      ...way.map((place) => touch('touchMove', place)),
      touch('touchEnd'),
    ]);
  });
