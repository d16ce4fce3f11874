import { execFileSync } from 'node:child_process';
import { setTimeout as sleep } from 'node:timers/promises';
import { mapValues, mean, sumBy } from 'es-toolkit';
import { DemoService } from '../../demo/DemoService';
import { waitForRest } from '../../test/node/engines/insidePage.js';
import { PATIENCE, waitFor } from '../../test/node/engines/waitFor';
import { begin } from '../begin';
import { countHeldIn, stopMotion } from '../countHeld';
import type { Figure } from '../Figure';
import { Finger } from '../live/Finger';
import { playAlone } from '../live/playAlone';
import type { Tell } from '../runSections';
import { readProbe } from '../start/Installation';
import { serveApplication } from '../start/serveApplication';
import { storeSite } from '../storeSite';
import type { Tab } from '../Tab';

/** Each lasts a second, so that five minutes are enough to see what grows. `TOUR_STEPS=1000` plays the whole tour. */
const STEPS = Number(process.env.TOUR_STEPS ?? 300);

/** What is compared: the first and the last so many. */
const SAMPLE = 100;

const TICKS = 5;

/** Milliseconds in which each panel has shown its first picture, and after that what belongs to its camera. */
const SETTLING_TIME = 10_000;

const TEST_ROOM = 20;

/** The numbers of panels of the tour's views, which come round again and again. */
const ROUND = [4, 6, 2, 1];

/** Milliseconds for which a panel is held until its menu opens, and a bit. */
const HOLD = 550;

/** Milliseconds in which whatever a step opens or closes has done so. */
const RESTING_TIME = 2000;

type Step = { time: number; panels: number };

/** Plays tours in the application as it is shipped. */
export async function measureTourFigures(tell: Tell): Promise<void> {
  const application = await serveApplication();
  const demo = await DemoService.start({ recorders: ['testRoom'] });
  const play = async <Result>(
    tour: string,
    probes: readonly string[],
    measure: (tab: Tab) => Promise<Result>,
  ) => {
    const stored = `localStorage.tours ??= '${JSON.stringify({ current: { id: tour } })}';`;
    const script = [...(await Promise.all(probes.map(readProbe))), storeSite(demo.url), stored].join('\n');
    return playAlone(application.url, script, measure);
  };
  try {
    await tell(play('At Leisure', ['lists/drawn'], measureTicks));
    await tell(play('A Thousand Steps', ['pendingTimers', 'tours/steps'], (tab) => measureTour(tab, demo)));
  } finally {
    await demo.stop();
    await application.close();
  }
}

async function measureTicks(tab: Tab): Promise<Figure> {
  await waitFor('rest', () => tab.evaluate(`!document.querySelector('[role="status"][data-shown]')`));
  begin();
  await sleep(SETTLING_TIME);
  await tab.evaluate('noteDrawn()');
  await sleep(1000 * TICKS);
  const { components } = await tab.evaluate<{ components: number }>('takeDrawn()');
  const name = `components that React draws in ${TICKS} seconds of one step of a tour`;
  return { name, value: components, limit: 0, unit: '' };
}

async function measureTour(tab: Tab, demo: DemoService): Promise<Figure[]> {
  stopMotion(demo);
  const finger = new Finger(tab);
  await finger.tap(await finger.find('Live', 'h1')); // no browser plays sound before
  await playSteps(tab, ROUND.length);
  const before = await countRound(tab, demo);

  const begin = await tab.evaluate<number>('steps.length');
  await playSteps(tab, SAMPLE);
  const earlyMemory = await readMemory(tab);
  await playSteps(tab, STEPS - SAMPLE);
  const steps = (await tab.evaluate<Step[]>('steps')).slice(begin);
  const lateMemory = await readMemory(tab);

  const after = await countRound(tab, demo);
  const left = after.flatMap((held, index) =>
    Object.entries(held).map(([name, count]) => ({
      what: `${name} at ${ROUND[index]} panels`,
      count: count - (before[index]?.[name] ?? 0),
    })),
  );
  const delays = steps.map(({ time }, index) => time - (steps[0]?.time ?? 0) - 1000 * index);
  const [early, late] = [mean(delays.slice(0, SAMPLE)), mean(delays.slice(-SAMPLE))];
  return [
    {
      name: `streams, digital-PTZ views, timers, listeners and elements left by ${STEPS} steps of a tour`,
      value: Math.max(...left.map(({ count }) => count)),
      limit: 0,
      unit: '',
      beside: left.flatMap(({ what, count }) => (count ? `${count} ${what}` : [])).join(', '),
    },
    {
      name: 'streams and digital-PTZ views after "Clear All"',
      value: await countAfterClearing(tab, demo),
      limit: 0,
      unit: '',
    },
    {
      name: `memory after ${STEPS} steps of a tour against that after ${SAMPLE}`,
      value: (100 * lateMemory) / earlyMemory,
      limit: 110,
      unit: '%',
    },
    {
      name: `delay of the last ${SAMPLE} steps against their schedule, above that of the first`,
      value: late - early,
      limit: 16.7, // an animation frame
      unit: 'ms',
      beside: `${late.toFixed(1)} and ${early.toFixed(1)}`,
    },
  ];
}

async function playSteps(tab: Tab, count: number): Promise<void> {
  const target = (await tab.evaluate<number>('steps.length')) + count;
  await waitFor(`${count} steps`, () => tab.evaluate(`steps.length >= ${target}`), 2000 * count + 10_000);
}

/** What is open at each view. The tour stands still under the menu of a panel, so nobody has to hurry. */
async function countRound(tab: Tab, demo: DemoService): Promise<Record<string, number>[]> {
  const counts = [];
  for (const panels of ROUND) {
    await openMenu(tab, panels);
    const readings = [];
    for (let reading = 0; reading < 3; reading++) {
      await sleep(RESTING_TIME);
      readings.push({
        streams: demo.openStreams(),
        sounds: demo.openSounds(),
        views: demo.openViews(TEST_ROOM).length,
        ...(await countHeldIn(tab, tab)),
      });
    }
    // A picture that is late for a moment brings a text and a timer along.
    counts.push(
      readings.reduce((least, held) => mapValues(held, (count, name) => Math.min(count, least[name]))),
    );
    await new Finger(tab).tapButton('Cancel');
  }
  return counts;
}

/** On a busy machine a step may be over before its panel has been held for long enough. Then the next round counts. */
async function openMenu(tab: Tab, panels: number): Promise<void> {
  const open = async () => {
    await tab.evaluate(`awaitStep(${panels}).then(${waitForRest})`); // a camera that stays glides to its new place
    await tab.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 200, y: 200 }] });
    await sleep(HOLD);
    await tab.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    return tab.evaluate('document.querySelector(\'[role="dialog"][data-layer]\') !== null');
  };
  await waitFor(`the menu at ${panels} panels`, open, 5 * PATIENCE);
}

async function countAfterClearing(tab: Tab, demo: DemoService): Promise<number> {
  await openMenu(tab, ROUND.at(-1) ?? 0);
  await new Finger(tab).tapButton('Clear All');
  await sleep(RESTING_TIME);
  return demo.openStreams() + demo.openSounds() + demo.openViews(TEST_ROOM).length;
}

/** In MiB, over two rounds: each view needs its own. */
async function readMemory(tab: Tab): Promise<number> {
  const readings = [];
  for (let step = 0; step < 2 * ROUND.length; step++) {
    await playSteps(tab, 1);
    await tab.send('HeapProfiler.collectGarbage');
    const ids = (await tab.browser.listProcesses()).map(({ id }) => id);
    const kilobytes = execFileSync('ps', ['-o', 'rss=', '-p', ids.join()], { encoding: 'utf8' });
    readings.push(sumBy(kilobytes.split('\n'), Number) / 1024);
  }
  return mean(readings);
}
