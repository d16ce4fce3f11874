import { setTimeout as sleep } from 'node:timers/promises';
import { withTimeout } from 'es-toolkit';
import { DemoService } from '../../demo/DemoService';
import type { RecorderName } from '../../demo/steering';
import { FIRST_PICTURE } from '../../test/node/built/firstScreen';
import { begin } from '../begin';
import { Chromium } from '../Chromium';
import { type Figure, medianOf } from '../Figure';
import { storeSite } from '../storeSite';
import { Tab } from '../Tab';
import { PHONE } from './Installation';
import type { Application } from './serveApplication';
import { LATENCY } from './timeStarts';

const RUNS = 5;

/** Milliseconds after which a picture is taken for one that never comes. */
const PATIENCE = 60_000;

/** Milliseconds in which the demo web service is done with the page before. */
const SETTLING_TIME = 500;

/** All warehouses hang. */
const HANGING = Array<'warehouse'>(6).fill('warehouse');

const SITES = {
  'behind six that hang': { recorders: [...HANGING, 'testRoom'], limit: 4 },
  'before six that hang': { recorders: ['testRoom', ...HANGING], limit: 4 },
  'with sixty': { recorders: Array<'depot'>(60).fill('depot'), limit: 1 },
} as const satisfies Record<string, { recorders: readonly RecorderName[]; limit: number }>;

/** By how much other recorders of a web service delay the first live picture of a start that has no stored view. */
export async function measureCrowds({ url }: Application): Promise<Figure[]> {
  const browser = await Chromium.start();
  const demos: DemoService[] = [];
  const open = async (recorders: readonly RecorderName[]) => {
    const demo = await startSite(recorders);
    demos.push(demo);
    return { times: [] as number[], time: () => timeFirstPicture(browser, url, demo) };
  };
  try {
    const alone = await open(['testRoom']);
    const crowds = await Promise.all(
      Object.entries(SITES).map(async ([name, { recorders, limit }]) => ({
        ...(await open(recorders)),
        name,
        limit,
      })),
    );
    await alone.time(); // fills the cache
    // In turn, since the machine may do more or less meanwhile.
    for (let run = 0; run < RUNS; run++)
      for (const { times, time } of [alone, ...crowds]) times.push(await time());
    return crowds.map(({ name, limit, times }) => ({
      name: `time by which the first picture comes later than that of one recorder alone: ${name}`,
      value: medianOf(times.map((time, run) => time - (alone.times[run] ?? Number.NaN))) / 1000,
      limit,
      unit: 's',
      beside: `${medianOf(times).toFixed()} ms, alone ${medianOf(alone.times).toFixed()} ms`,
    }));
  } finally {
    await browser.close();
    for (const demo of demos) await demo.stop();
  }
}

/** Every answer of it takes its time, and its warehouses give none. */
export async function startSite(recorders: readonly RecorderName[]): Promise<DemoService> {
  const demo = await DemoService.start({ recorders });
  const reply = await fetch(`${demo.url}serverlist.web?output=json`);
  const { list } = (await reply.json()) as { list: { id: number }[] };
  for (const [index, { id }] of list.entries())
    if (recorders[index] === 'warehouse') demo.hold({ path: '*', recorder: id });
  demo.delay('*', LATENCY);
  return demo;
}

/** Of a start that knows the web service, and has all its recorders in use. */
export async function timeFirstPicture(
  browser: Chromium,
  application: string,
  { url }: DemoService,
): Promise<number> {
  const tab = await Tab.open(browser, PHONE);
  await tab.send('Page.enable');
  const source = `localStorage.clear();\n${storeSite(url)}`;
  await tab.send('Page.addScriptToEvaluateOnNewDocument', { source });
  begin();
  await tab.goto(application);
  const time = await withTimeout(() => tab.evaluate<number>(FIRST_PICTURE), PATIENCE);
  await tab.send('Page.close');
  await sleep(SETTLING_TIME);
  return time;
}
