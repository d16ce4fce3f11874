/*
 * Runs two memory measurements and one delay measurement at once on a single stage, each in a
 * browser that `VideoPage.use` opens and closes, and hands their promises to `tell`. Memory is
 * judged as growth between two readings of one page, the delay by its tenth minute alone.
 */
import { type Figure, medianOf } from '../Figure';
import type { Tell } from '../runSections';
import { type Stage, VideoPage } from './VideoPage';
import { withStage } from './withStage';

/** Seconds. */
const MINUTE = 60;

/** Plays for ten minutes in three browsers side by side. */
export const measureEnduranceFigures = (tell: Tell, pages: string): Promise<unknown> =>
  withStage(pages, (stage) =>
    Promise.all(
      [
        measureMemory(stage, 'websocket-jpeg'),
        measureMemory(stage, 'websocket-h264'),
        measureDelay(stage),
      ].map(tell),
    ),
  );

const measureMemory = (stage: Stage, kind: string) =>
  VideoPage.use(stage, 'players', { panels: '16', kind }, async (page): Promise<Figure> => {
    await page.watch(MINUTE);
    // The base is read after a minute of playing, so that what the start allocates does not count
    // as growth: 400 MB here and 430 at the end make 107.5 %.
    const first = await readSteadyMemory(page);
    await page.watch(9 * MINUTE);
    const last = await readSteadyMemory(page);
    const name = `memory of sixteen cameras, ${kind}, after ten minutes against after one`;
    return { name, value: (100 * last) / first, limit: 110, unit: '%' };
  });

/** Buffers fill and empty with every key frame. */
async function readSteadyMemory(page: VideoPage): Promise<number> {
  const readings = [];
  for (let reading = 0; reading < 5; reading++) {
    readings.push(await page.readMemory());
    const { frames } = await page.watch(1);
    // Players that stand still could hold their memory steady and look good, so a second without a
    // frame fails the measurement.
    if (frames === 0) throw new Error('The players have stopped.');
  }
  return medianOf(readings);
}

const measureDelay = (stage: Stage) =>
  VideoPage.use(stage, 'players', { panels: '1', kind: 'websocket-h264' }, async (page): Promise<Figure> => {
    await page.watch(9 * MINUTE);
    const { medianDelay } = await page.watch(MINUTE);
    return {
      name: 'delay of one H.264 camera in its tenth minute',
      value: medianDelay,
      limit: 150,
      unit: 'ms',
    };
  });
