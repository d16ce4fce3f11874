import type { Page } from 'playwright';
import { countHeld, type Held } from '../countHeld';
import type { Figure } from '../Figure';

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
      value: Math.max(
        after.elements - before.elements,
        after.listeners - before.listeners,
        after.timers - before.timers,
      ),
      limit: 0,
      unit: '',
    });
  }
  return figures;
}

async function openAndClose(page: Page, name: string, times: number): Promise<Held> {
  await page.evaluate(`openAndClose('${name}', ${times})`);
  return countHeld(page);
}
