import { type Figure, medianOf } from '../Figure';
import { type Stage, VideoPage } from './VideoPage';
import { withStage } from './withStage';

const MINUTES = 10;

/** Plays sixteen cameras for ten minutes, as JPEG and as H.264 side by side. */
export const measureEnduranceFigures = (pages: string): Promise<Figure[]> =>
  withStage(pages, async (stage) => {
    const [jpeg, h264] = await Promise.all([
      endure(stage, 'websocket-jpeg'),
      endure(stage, 'websocket-h264'),
    ]);
    const delay = {
      name: 'delay of sixteen H.264 cameras in the tenth minute',
      value: h264.delay,
      limit: 150,
      unit: 'ms',
    };
    return [jpeg.memory, h264.memory, delay];
  });

const endure = (stage: Stage, kind: string) =>
  VideoPage.use(stage, 'players', { panels: '16', kind }, async (page) => {
    await page.watch(60);
    const first = await readSteadyMemory(page);
    await page.watch(60 * (MINUTES - 2));
    const { medianDelay: delay } = await page.watch(60);
    const last = await readSteadyMemory(page);
    const name = `memory of sixteen cameras, ${kind}, after ten minutes against after one`;
    if (process.env.DBG) console.log(kind, first, last);
    return { delay, memory: { name, value: (100 * last) / first, limit: 110, unit: '%' } };
  });

/** Buffers fill and empty with every key frame. */
async function readSteadyMemory(page: VideoPage): Promise<number> {
  const readings = [];
  for (let reading = 0; reading < 5; reading++) {
    readings.push(await page.readMemory());
    await page.watch(0.5);
  }
  return medianOf(readings);
}
