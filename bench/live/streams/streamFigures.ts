import { setTimeout as sleep } from 'node:timers/promises';
import { CLIP_DURATION } from '../../../demo/clips/clips';
import { DemoService } from '../../../demo/DemoService';
import type { Size } from '../../../demo/frameNumbers';
import { begin } from '../../begin';
import { stopMotion } from '../../countHeld';
import type { Figure } from '../../Figure';
import type { Tell } from '../../runSections';
import { readProbe } from '../../start/Installation';
import { storeSite } from '../../storeSite';
import type { Tab } from '../../Tab';
import { Finger } from '../Finger';
import { playAlone } from '../playAlone';
import { viewOf } from '../testRooms';
import { findSmallest, ROOM, receiveBare } from './bareStreams';
import { watchTraffic } from './watchTraffic';

/** Milliseconds for which a page plays the same streams once it has chosen. One that hasn't by the end is measured as it is. */
const STEADY_TIME = 15_000;
const CHOICE_PATIENCE = 60_000;

const PAUSE = 500;

const MINUTE = 60_000;

/** Kilobytes a second: the smallest stream takes 8 of them, and the next one would take 19. */
const SLOW_ROAD = 16;

const LIMIT = 1.25;

/** What the live page takes of cameras that send several streams. */
export async function measureStreams(tell: Tell, application: string): Promise<void> {
  const demo = await DemoService.start({ recorders: ['testRoom'], hasFurtherStreams: true });
  stopMotion(demo); // it would change the names of the panels
  try {
    const alone = await measurePanels(tell, application, demo, 1);
    for (const panels of [4, 16]) await measurePanels(tell, application, demo, panels);
    await tell(measureFocus(application, demo, alone));
    await tell(measureSlowRoad(application, demo));
  } finally {
    await demo.stop();
  }
}

/** Gives the bytes that the page has received in a millisecond. */
const measurePanels = (tell: Tell, application: string, demo: DemoService, panels: number) =>
  playAlone(application, storeSite(demo.url, viewOf(panels)), async (tab) => {
    begin();
    await waitForChoice(demo);
    const sizes = await readPanelSizes(tab);
    const smallest = sizes.map((size, index) => findSmallest(index + 1, size));
    const read = await watchTraffic(tab);
    const streams = describeStreams(demo);
    const decoders = await countDecoders(tab);
    const before = read();
    const bare = await receiveBare(demo, smallest, CLIP_DURATION);
    const own = read() - before;
    const what = `${panels} live panel${panels > 1 ? 's' : ''}, against the bare smallest streams that fill ${panels > 1 ? 'them' : 'it'}`;
    await tell([
      {
        name: `data of ${what}`,
        value: own / bare,
        limit: LIMIT,
        unit: '×',
        beside: `${toSpeed(own, CLIP_DURATION)} and ${toSpeed(bare, CLIP_DURATION)}, from ${streams}`,
      },
      {
        name: `decoders of ${what}`,
        value: decoders / smallest.length,
        limit: LIMIT,
        unit: '×',
        beside: `${decoders}`,
      },
    ]);
    return own / CLIP_DURATION;
  });

/** @param alone the bytes that a page with a single camera receives in a millisecond */
const measureFocus = (application: string, demo: DemoService, alone: number): Promise<Figure> =>
  playAlone(application, storeSite(demo.url, viewOf(16)), async (tab) => {
    await waitForChoice(demo);
    const finger = new Finger(tab);
    const camera = await finger.find('Camera 6');
    const read = await watchTraffic(tab);
    await finger.tap(camera);
    await sleep(MINUTE);
    const focused = read() / MINUTE;
    return {
      name: 'data of the first minute with one of sixteen cameras in focus, against that camera alone',
      value: focused / alone,
      limit: LIMIT,
      unit: '×',
      beside: `${toSpeed(focused)} and ${toSpeed(alone)}, at last from ${describeStreams(demo)}`,
    };
  });

async function measureSlowRoad(application: string, demo: DemoService): Promise<Figure> {
  const probes = await Promise.all(['live/frames', 'live/buffering'].map(readProbe));
  const script = [storeSite(demo.url, viewOf(1)), ...probes].join('\n');
  demo.setRoad({ speed: SLOW_ROAD });
  return playAlone(application, script, async (tab) => {
    await sleep(2 * MINUTE);
    const { times, seconds } = await tab.evaluate<{ times: number; seconds: number }>('takeBuffering()');
    return {
      name: 'times that video is buffering again within two minutes, on a road for the smallest stream alone',
      value: times,
      limit: 0,
      unit: '',
      beside: `for ${seconds.toFixed(1)} s; at last from ${describeStreams(demo)}`,
    };
  });
}

/** Until the page plays what it wants to play from now on. */
async function waitForChoice(demo: DemoService): Promise<void> {
  const deadline = performance.now() + CHOICE_PATIENCE;
  let last = { streams: '', since: deadline };
  while (performance.now() < Math.min(deadline, last.since + STEADY_TIME)) {
    const streams = describeStreams(demo);
    if (streams !== last.streams) last = { streams, since: performance.now() };
    await sleep(PAUSE);
  }
}

/** How many streams of each size are open, such as "16 × 360p". */
function describeStreams(demo: DemoService): string {
  const heights = ['1080p', '720p', '360p', '180p'];
  const open = Object.entries(demo.openStreamsByCamera(ROOM));
  const counts = heights.map((height, size) => {
    const ofSize = open.filter(([camera]) => Math.floor(Number(camera) / 100) === size);
    return { height, count: ofSize.reduce((sum, [, count]) => sum + count, 0) };
  });
  const used = counts.filter(({ count }) => count > 0).map(({ height, count }) => `${count} × ${height}`);
  return used.join(', ') || 'no stream';
}

/** In the pixels of the display. */
const readPanelSizes = (tab: Tab): Promise<Size[]> =>
  tab.evaluate(`[...document.querySelectorAll(':is(canvas, video)[data-shown]')].map((picture) => ({
    width: picture.clientWidth * devicePixelRatio,
    height: picture.clientHeight * devicePixelRatio,
  }))`);

const countDecoders = (tab: Tab): Promise<number> =>
  tab.evaluate(`[...document.querySelectorAll('video')].filter(({ readyState }) => readyState > 0).length`);

/** Bytes in a millisecond are kilobytes in a second. */
const toSpeed = (bytes: number, time = 1): string => `${(bytes / time).toFixed()} kB/s`;
