/*
 * Plays the same live stream with the renderer and with jmuxer and reports the renderer's results
 * as multiples of the other's. One display and one stage serve the whole measurement, first for
 * sixteen cameras and then for one. `takeTurns` collects pairs of runs, `play` yields the result
 * of a single run, and `compare` reduces the pairs to a figure.
 */
import { frameRateOfTraits } from '../../demo/clips/h264Traits';
import { requireDebianPackages } from '../../scripts/debianPackages.mjs';
import { DISPLAY_PACKAGES, type Display, startDisplay } from '../../test/node/engines/display';
import { Programs } from '../../test/node/engines/Programs';
import { Chromium, DESKTOP } from '../Chromium';
import { type Figure, medianOf } from '../Figure';
import { Tab } from '../Tab';
import { type Programme, passTime, playCameras, type Seen } from './playCameras';
import type { Stage } from './VideoPage';
import { withStage } from './withStage';

/**
 * Both the stage and the frame rate that `takeTurns` passes on derive from these traits, so the
 * page is told the rate of the stream that it plays.
 */
const TRAITS = ['fps20'] as const;

type Result = Seen & { processorTime: number };
type Run = Record<Programme['player'], Result>;

/**
 * Its keys are also the parts that `compare` accepts.
 */
const UNITS = { share: '%', processorTime: 's', firstPicture: 'ms', delay: 'ms' };

/** Measures live H.264 against another player. The two take turns, so that a busy moment hits both. */
export async function measureAgainstJMuxer(pages: string): Promise<Figure[]> {
  // Comes before anything is started, so that a failure here leaves nothing to stop.
  requireDebianPackages(DISPLAY_PACKAGES);
  const programs = new Programs();
  try {
    const display = await startDisplay(programs, DESKTOP);
    const playBoth = async (stage: Stage) => ({
      sixteen: await takeTurns(stage, display, { panels: 16, runs: 5 }),
      one: await takeTurns(stage, display, { panels: 1, runs: 3 }),
    });
    const { sixteen, one } = await withStage(pages, playBoth, TRAITS);
    return [
      { ...compare('frames of sixteen H.264 cameras', sixteen, 'share'), limit: 1, isLeast: true },
      { ...compare('processor time of sixteen H.264 cameras', sixteen, 'processorTime'), limit: 1.1 },
      { ...compare('time to the first picture of sixteen H.264 cameras', sixteen, 'firstPicture'), limit: 1 },
      { ...compare('delay of sixteen H.264 cameras', sixteen, 'delay'), limit: 1 },
      { ...compare('delay of one H.264 camera', one, 'delay'), limit: 0.5 },
    ];
  } finally {
    await programs.stop();
  }
}

async function takeTurns(stage: Stage, display: Display, { panels, runs }: { panels: number; runs: number }) {
  const fps = frameRateOfTraits(TRAITS);
  const results: Run[] = [];
  for (let run = 0; run < runs; run++) {
    // Awaited before the renderer starts, so that the two never compete for the processor.
    const jmuxer = await play(stage, display, { player: 'jmuxer', panels, fps });
    results.push({ jmuxer, renderer: await play(stage, display, { player: 'renderer', panels, fps }) });
  }
  return results;
}

/** Each has a browser of its own, so that all that the browser costs is its doing. */
async function play(stage: Stage, display: Display, programme: Programme): Promise<Result> {
  const browser = await Chromium.start({ display });
  try {
    const tab = await Tab.open(browser);
    // `bind` keeps `this` when `playCameras` calls the method on this object instead of on the
    // tab.
    const page = { display, goto: (url: string) => tab.goto(url), evaluate: tab.evaluate.bind(tab) };
    return await playCameras(page, stage, programme, async () => {
      await passTime(2); // the players are still starting
      // Both readings lie within this callback, so neither the start nor the wait for the last
      // frames, which follows it, adds to the processor time.
      const before = await browser.readProcessorTime();
      const span = await passTime(7);
      return { ...span, processorTime: (await browser.readProcessorTime()) - before };
    });
  } finally {
    await browser.close();
  }
}

/**
 * Takes the median of the quotients, so that a run is compared with its own partner only. Renderer
 * values of 10, 20, 30 against 40, 10, 20 give 0.25, 2 and 1.5, hence 1.5, although `beside` shows
 * a median of 20 for both.
 */
function compare(name: string, runs: readonly Run[], part: keyof typeof UNITS) {
  const describe = (player: keyof Run) =>
    `${medianOf(runs.map((run) => run[player][part])).toFixed(1)} ${UNITS[part]}`;
  return {
    name: `${name}, against jmuxer`,
    value: medianOf(runs.map(({ renderer, jmuxer }) => renderer[part] / jmuxer[part])),
    unit: '×',
    beside: `${describe('renderer')} against ${describe('jmuxer')}`,
  };
}
