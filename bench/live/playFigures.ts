import { setTimeout as sleep } from 'node:timers/promises';
import type { DemoService } from '../../demo/DemoService';
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import { type Figure, medianOf } from '../Figure';
import { storeSite } from '../storeSite';
import type { Tab } from '../Tab';
import { playAlone } from './playAlone';
import { viewOf } from './testRooms';

const RUNS = 3;
const SECONDS = 6;

/** What the live page is measured against, each with streams of its own kind. */
const RIVALS = [
  { kind: 'websocket-jpeg', format: cameraFormats.jpeg, page: 'bare', name: 'the bare loop' },
  { kind: 'websocket-h264', format: cameraFormats.h264, page: 'players', name: "the renderer's page" },
];

/** Of one second. */
type Cost = { frames: number; processorTime: number };

/** What sixteen playing cameras show and cost on the live page, with all that lies over them. The two take turns. */
export async function measurePlaying(
  application: string,
  pages: string,
  demo: DemoService,
): Promise<Figure[]> {
  const stored = storeSite(demo.url, viewOf(16));
  const figures: Figure[] = [];
  for (const { kind, format, page, name } of RIVALS) {
    demo.limitFormats(format);
    const query = new URLSearchParams({ service: demo.url, panels: '16', kind });
    const runs: Record<'rival' | 'live', Cost>[] = [];
    for (let run = 0; run < RUNS; run++) {
      const rival = await playAlone(`${pages}video/${page}.html?${query}`, '', (tab) => readCost(tab));
      runs.push({ rival, live: await playAlone(application, stored, (tab) => readCost(tab)) });
    }
    const compare = (part: keyof Cost) => ({
      value: medianOf(runs.map(({ live, rival }) => live[part] / rival[part])),
      beside: runs
        .map(({ live, rival }) => `${live[part].toFixed(2)} : ${rival[part].toFixed(2)}`)
        .join(', '),
    });
    const frames = compare('frames');
    figures.push(
      {
        name: `frames of sixteen cameras on the live page, ${kind}, against ${name}`,
        ...frames,
        value: 100 * frames.value,
        limit: 95,
        isLeast: true,
        unit: '%',
      },
      {
        name: `processor time of sixteen cameras on the live page, ${kind}, against ${name}`,
        ...compare('processorTime'),
        limit: 1.25,
        unit: '×',
      },
    );
  }
  return figures;
}

export async function readCost(tab: Tab, seconds = SECONDS): Promise<Cost> {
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
