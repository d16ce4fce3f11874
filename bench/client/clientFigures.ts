import { chromium, type Page } from 'playwright';
import { findChromium } from '../../scripts/chromium.mjs';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import type { Tell } from '../runSections';
import { measureConnections } from './connectionsFigure';
import { measureLayers } from './layerFigures';

/** Measures what the mobile client stands on, in a page without the rest of it. */
export async function measureClientFigures(tell: Tell, pages: string): Promise<void> {
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.goto(pages);
    await page.waitForFunction("document.title === 'ready'");
    await tell(measureDispatches(page));
    await tell(measureStorage(page));
    await tell(measureConnections(page));
    await tell(measureLayers(page));
  } finally {
    await browser.close();
  }
}

async function measureDispatches(page: Page): Promise<Figure[]> {
  await page.evaluate('mountPanels()');
  begin();
  await page.evaluate('showFrames()'); // the first run compiles the code
  const runs = [];
  for (let run = 0; run < RUNS; run++) {
    const dispatches = await measureBusyTime<{ drawnPerDispatch: number; seconds: number }>(
      page,
      'showFrames()',
    );
    const texts = await measureBusyTime<{ seconds: number }>(page, 'writeTexts()');
    const busy = dispatches.busy / dispatches.result.seconds - texts.busy / texts.result.seconds;
    runs.push({ busy, drawn: dispatches.result.drawnPerDispatch });
  }
  return [
    {
      name: 'components drawn by one dispatch, of 200 bound ones',
      value: Math.max(...runs.map(({ drawn }) => drawn)),
      limit: 1,
      unit: '',
    },
    {
      name: 'main thread busy with 240 dispatches a second, without painting',
      value: 100 * medianOf(runs.map(({ busy }) => busy)),
      limit: 5,
      unit: '%',
    },
  ];
}

/** Whatever else the machine does disturbs some runs, so the middle one counts. */
const RUNS = 5;

async function measureStorage(page: Page): Promise<Figure> {
  const longest: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    longest.push(Math.max(0, ...(await page.evaluate<number[]>('loadAndWriteBack()'))));
  }
  return {
    name: 'longest step over 50 ms while loading and writing 1,000 cameras',
    value: medianOf(longest),
    limit: 0,
    unit: 'ms',
  };
}

/** Runs an expression in the page, and gives the processor seconds that the page's main thread spent on tasks. */
async function measureBusyTime<Result>(
  page: Page,
  expression: string,
): Promise<{ result: Result; busy: number }> {
  const devTools = await page.context().newCDPSession(page);
  // Processor time, not time passed: whatever else runs on the machine then changes little.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const readBusyTime = async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
  };
  const before = await readBusyTime();
  const result = await page.evaluate<Result>(expression);
  const busy = (await readBusyTime()) - before;
  await devTools.detach();
  return { result, busy };
}
