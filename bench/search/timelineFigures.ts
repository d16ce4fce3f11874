import { range } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { scatterStretches } from '../../demo/scatterStretches';
import { FIRST_ZOOM, ZOOM_FACTOR } from '../../www/scripts/ovra.app.bundle/timeline/zoom';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import { findSlowFrame, timeFrames, watchMainThread } from '../lists/watchMainThread';
import { PICTURES, SEARCHED, SearchTab } from './SearchTab';

const ROWS = 16;
const EVENTS = 100_000;

/** A drag in pixels, and pixels a second. */
const DISTANCE = 400;
const SPEED = 800;

const RUNS = 3;
const MINUTE = 60_000;

/** All that is on the screen during these drags at the first level, and little more. */
const VISIBLE = 50 * MINUTE;

/**
 * How smoothly the timeline follows the finger, however much was recorded. No pictures come meanwhile: a browser without a
 * GPU copies sixteen of them for each frame, which would cost more than all else.
 */
export async function measureTimeline(application: string, demo: DemoService): Promise<Figure[]> {
  const record = (reach: number) => {
    const start = Date.now() - SEARCHED;
    for (const camera of range(1, ROWS + 1)) {
      const stretches = scatterStretches(camera, EVENTS / ROWS, start, start + SEARCHED);
      demo.setRecordings(
        20,
        { camera },
        stretches.filter((stretch) => stretch.start < start + reach),
      );
    }
  };
  const withoutPictures = async <Result>(measure: (search: SearchTab) => Promise<Result>) => {
    const result = await SearchTab.use(application, demo, ROWS, (search) => {
      begin();
      for (const requests of PICTURES) demo.hold(requests);
      return measure(search);
    });
    for (const requests of PICTURES) demo.release(requests);
    return result;
  };
  record(SEARCHED);
  const all = await withoutPictures(async (search) => ({
    cost: await readFrameCost(search),
    frames: await dragThroughLevels(search),
  }));
  record(VISIBLE);
  const visible = await withoutPictures(readFrameCost);
  return [
    {
      name: `main-thread time of 99 of 100 frames while a timeline with ${EVENTS} events is dragged and zoomed`,
      value: findSlowFrame(all.frames, 99),
      limit: 16.7,
      unit: 'ms',
      beside: `median ${medianOf(all.frames).toFixed(1)} ms, ${all.frames.length} frames`,
    },
    {
      name: 'script time of such a frame at the first level, against one with the visible events alone',
      value: all.cost / visible,
      limit: 1.2,
      unit: '×',
      beside: `${all.cost.toFixed(2)} and ${visible.toFixed(2)} ms`,
    },
  ];
}

async function dragBackAndForth(search: SearchTab): Promise<void> {
  await search.drag(-DISTANCE, SPEED);
  await search.drag(DISTANCE, SPEED);
}

async function readFrameCost(search: SearchTab): Promise<number> {
  const costs: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    const { scripts, frames } = await watchMainThread(search.tab, () => dragBackAndForth(search));
    costs.push(scripts / frames.length);
  }
  return medianOf(costs);
}

/** What each frame takes on the way from the closest level to the widest. */
async function dragThroughLevels(search: SearchTab): Promise<number[]> {
  const closest = ZOOM_FACTOR.length - 1;
  for (let level = FIRST_ZOOM; level < closest; level++) await search.zoom('in');
  const work = await watchMainThread(search.tab, async () => {
    for (let level = closest; level >= 0; level--) {
      await dragBackAndForth(search);
      await search.zoom('out');
    }
  });
  return timeFrames(work);
}
