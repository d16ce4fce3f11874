import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { DemoService } from '../demo/DemoService';
import { urls } from '../www/scripts/api-v2/head/urls';
import { medianOf } from './Figure';

/** No camera sees anybody any more. Else the borders that tell of it would be counted as left over. */
export const stopMotion = (demo: DemoService): void =>
  demo.answer(urls.status, { body: { success: true, camera: [], trigger: [], map: [], statuses: [] } });

export type Held = { elements: number; listeners: number; timers: number };

/** What a page holds once its garbage is collected. It needs the probe `pendingTimers`. */
export async function countHeld(page: Page): Promise<Held> {
  const devTools = await page.context().newCDPSession(page);
  const held = await countHeldIn(devTools, page);
  await devTools.detach();
  return held;
}

/** The longest time from one request of a poll to the next, and how often its timer is looked for meanwhile. */
const POLL_TIME = 3000;
const TIMER_LOOKS = 31;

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
    return { elements: read('Nodes'), listeners: read('JSEventListeners') };
  };
  const counts = [await count(), await count(), await count()];
  return {
    elements: Math.min(...counts.map(({ elements }) => elements)),
    listeners: Math.min(...counts.map(({ listeners }) => listeners)),
    timers: await countTimers(page),
  };
}

/** A poll has no timer while its request is under way, and others come and go: what counts is what is usual. */
async function countTimers(page: AnyPage): Promise<number> {
  const counts: number[] = [];
  for (let look = 0; look < TIMER_LOOKS; look++) {
    if (look > 0) await sleep(POLL_TIME / (TIMER_LOOKS - 1));
    counts.push(await page.evaluate<number>('pendingTimers.size'));
  }
  return medianOf(counts);
}
