import type { Page } from 'playwright';

export type Held = { elements: number; listeners: number; timers: number };

/** What a page holds once its garbage is collected. It needs the probe `pendingTimers`. */
export async function countHeld(page: Page): Promise<Held> {
  const devTools = await page.context().newCDPSession(page);
  const held = await countHeldIn(devTools, page);
  await devTools.detach();
  return held;
}

type Metrics = { metrics: { name: string; value: number }[] };
type DevTools = {
  send(method: 'Performance.enable' | 'HeapProfiler.collectGarbage'): Promise<unknown>;
  send(method: 'Performance.getMetrics'): Promise<Metrics>;
};
type AnyPage = { evaluate<Value>(expression: string): Promise<Value> };

/** The same for a page of any kind. */
export async function countHeldIn(devTools: DevTools, page: AnyPage): Promise<Held> {
  await devTools.send('Performance.enable');
  const count = async () => {
    await page.evaluate('new Promise(requestAnimationFrame)'); // the browser holds what it has just drawn
    await devTools.send('HeapProfiler.collectGarbage');
    const { metrics } = await devTools.send('Performance.getMetrics');
    const read = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;
    const timers = await page.evaluate<number>('pendingTimers.size');
    return { elements: read('Nodes'), listeners: read('JSEventListeners'), timers };
  };
  const counts = [await count(), await count(), await count()];
  const least = (part: keyof Held) => Math.min(...counts.map((counted) => counted[part]));
  return { elements: least('elements'), listeners: least('listeners'), timers: least('timers') };
}
