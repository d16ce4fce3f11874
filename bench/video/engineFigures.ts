/*
 * Plays one camera for each combination of stream traits in two engines and reports how many
 * frames arrive and how late. The streams follow one another, each on a stage of its own, while
 * both engines share that stage. `playCameras` does the watching and counting; streams that slow
 * down while nothing moves also get figures of how evenly their pictures come.
 */
import { frameRateOfTraits, type H264Trait, idleFrameRateOfTraits } from '../../demo/clips/h264Traits';
import { type Engine, EnginePage } from '../../test/node/engines/EnginePage';
import type { Figure } from '../Figure';
import type { Tell } from '../runSections';
import { passTime, playCameras } from './playCameras';
import type { Stage } from './VideoPage';
import { withStage } from './withStage';

const ENGINES: readonly Engine[] = ['webkit', 'firefox'];
const STREAMS: readonly H264Trait[][] = [
  [],
  ['fps5'],
  ['noVui'],
  ['fps5', 'noVui'],
  ['idleAt1'],
  ['idleAt5'],
];

/** The picture's own size: without a graphics card, a larger one would measure the scaling. */
const PAGE = { width: 640, height: 360 };
const SECONDS = 30;

/** Plays one live H.264 camera in WebKit and in Firefox, side by side. */
export async function measureEngineFigures(tell: Tell, pages: string): Promise<void> {
  for (const traits of STREAMS) {
    const measureBoth = (stage: Stage) =>
      Promise.all(ENGINES.map((engine) => tell(measure(engine, stage, traits))));
    await withStage(pages, measureBoth, traits);
  }
}

async function measure(engine: Engine, stage: Stage, traits: readonly H264Trait[]): Promise<Figure[]> {
  // `leastFps` sets how many frames count as due at the least, even if none is sent: 30 seconds at
  // 1 a second make 29. With `fps` instead, an idle camera would seem to lose frames that it never
  // sent.
  const [fps, leastFps] = [frameRateOfTraits(traits), idleFrameRateOfTraits(traits)];
  const { share, delay, longestStand, stepsBack } = await EnginePage.use(engine, PAGE, (page) =>
    playCameras(page, stage, { player: 'renderer', panels: 1, fps, leastFps }, () => passTime(SECONDS)),
  );
  const rate = leastFps < fps ? `${leastFps} or ${fps}` : fps;
  const stream = `${engine}, ${rate} frames a second${traits.includes('noVui') ? ', no VUI' : ''}`;
  const evenness: Figure[] = [
    { name: `longest stand-still, in frames: ${stream}`, value: longestStand, limit: 2, unit: '' },
    { name: `older pictures after newer ones: ${stream}`, value: stepsBack, limit: 0, unit: '' },
  ];
  // The delay may last two frames, but 300 ms at the least: 5 frames a second allow 400 ms, 20
  // allow 300.
  return [
    { name: `frames of one H.264 camera: ${stream}`, value: share, limit: 95, isLeast: true, unit: '%' },
    {
      name: `delay of one H.264 camera: ${stream}`,
      value: delay,
      limit: Math.max(300, 2000 / fps),
      unit: 'ms',
    },
    ...(leastFps < fps ? evenness : []),
  ];
}
