/*
 * Sets two players of the same content against each other by alternating their runs and comparing
 * rates per second. A caller passes one function for each side, which opens its page and can hand
 * the tab to `readCost`; the costs that come back are paired by run and reduced to two figures,
 * one of frames and one of processor time.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import type { Tab } from '../Tab';

const RUNS = 3;
const SECONDS = 6;

/** Of one second. */
export type Cost = { frames: number; processorTime: number };

/** What one page shows and costs against another, while both play the same. The two take turns. */
export async function compareCosts(
  what: string,
  play: Record<'rival' | 'own', () => Promise<Cost>>,
): Promise<Figure[]> {
  const runs: Record<'rival' | 'own', Cost>[] = [];
  for (let run = 0; run < RUNS; run++) runs.push({ own: await play.own(), rival: await play.rival() });
  // A ratio is formed within each run before the median is taken, so one disturbed run can't shift
  // the result: ratios of 0.96, 0.5 and 0.98 give 0.96, or 96 % of the frames.
  const compare = (part: keyof Cost) => ({
    value: medianOf(runs.map(({ own, rival }) => own[part] / rival[part])),
    beside: runs.map(({ own, rival }) => `${own[part].toFixed(2)} : ${rival[part].toFixed(2)}`).join(', '),
  });
  const frames = compare('frames');
  return [
    {
      name: `frames of ${what}`,
      ...frames,
      value: 100 * frames.value,
      limit: 95,
      isLeast: true,
      unit: '%',
    },
    { name: `processor time of ${what}`, ...compare('processorTime'), limit: 1.25, unit: '×' },
  ];
}

export async function readCost(tab: Tab, seconds = SECONDS): Promise<Cost> {
  begin();
  const read = async () => ({
    frames: await tab.evaluate<number>('countFrames()'),
    processorTime: await tab.browser.readProcessorTime(),
  });
  const before = await read();
  await sleep(1000 * seconds);
  const after = await read();
  return {
    frames: (after.frames - before.frames) / seconds,
    processorTime: (after.processorTime - before.processorTime) / seconds,
  };
}
