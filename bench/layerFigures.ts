import type { Page } from 'playwright';
import type { Figure } from './Figure';

const TIMES = 1000;

/** What dialogs and menus leave behind when they close: elements, listeners and timers. */
export async function measureLayers(page: Page): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const name of await page.evaluate<string[]>('layerNames')) {
    await openAndClose(page, name, 20); // what is made once and kept is no leak
    const before = await openAndClose(page, name, 20);
    const after = await openAndClose(page, name, TIMES);
    figures.push({
      name: `elements, listeners and timers left behind by ${TIMES} openings of a ${name}`,
      value: Math.max(...after.map((count, index) => count - (before[index] ?? 0))),
      limit: 0,
      unit: '',
    });
  }
  return figures;
}

/** Gives the counts of elements, listeners and timers afterwards. */
async function openAndClose(page: Page, name: string, times: number): Promise<readonly number[]> {
  const timers = await page.evaluate<number>(`openAndClose('${name}', ${times})`);
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Performance.enable');
  const count = async () => {
    await page.evaluate('new Promise(requestAnimationFrame)'); // the browser holds what it has just drawn
    await devTools.send('HeapProfiler.collectGarbage');
    const { metrics } = await devTools.send('Performance.getMetrics');
    const read = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;
    return { elements: read('Nodes'), listeners: read('JSEventListeners') };
  };
  const counts = [await count(), await count(), await count()];
  await devTools.detach();
  const elements = Math.min(...counts.map((counted) => counted.elements));
  const listeners = Math.min(...counts.map((counted) => counted.listeners));
  return [elements, listeners, timers];
}
