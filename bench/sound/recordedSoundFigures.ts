import { setTimeout as sleep } from 'node:timers/promises';
import { range, sumBy } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { frameNumberAt } from '../../demo/frameNumbers';
import { SAMPLES_PER_FRAME } from '../../demo/sound/recordedSound';
import { readTimeCode } from '../../demo/sound/timeCode';
import { waitFor } from '../../test/node/engines/waitFor';
import { type HeardSound, takeSound } from '../../test/node/listen';
import { FLAG_FREE_RUN } from '../../www/scripts/api-v2/head/metadataFlags';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';
import { SEARCHED } from '../search/SearchTab';
import { readProbe } from '../start/Installation';
import { microphones, SoundTab, TEST_ROOM } from './SoundTab';

const SEEKS = 100;
const PAUSES = 20;
const GAPS = 10;

const FRAME_RATE = 15;

/** Milliseconds of two frames, after which nothing may be left of what was heard before. */
const FADING_TIME = (2 * 1000) / FRAME_RATE;

/** Milliseconds between two looks at what is heard. */
const LOOK_INTERVAL = 50;

// In milliseconds: the microphone stands still for two seconds after each six, and after the first part no more.
const GAP = { every: 8000, last: 2000 };
const FIRST_PART = 20 * 60_000;

/** A frame of the camera, and since when it was shown. */
type Frame = { number: number; time: number };

type Action = { kind: 'play' | 'seek' | 'pause'; time: number };

/** In milliseconds. */
const FETCHING_TIME = 15_000;

type Recording = { sounds: HeardSound[]; frames: Frame[] };

/** What is heard of a search. */
export async function measureRecordedSound(application: string): Promise<Figure[]> {
  return [...(await measureStep(application)), await measureFetched(application)];
}

/** Somebody plays, pauses and seeks without rest. */
async function measureStep(application: string): Promise<Figure[]> {
  const probe = await readProbe('sound/shownFrames');
  return SoundTab.withTestRoom((demo) => {
    const start = new Date(Date.now() - SEARCHED).setMilliseconds(0); // clients hear of whole seconds
    record(demo, start);
    const shown = { panels: 1, microphone: 'time' } as const;
    return SoundTab.use(application, demo, shown, (page) => measureSearch(page, start), probe);
  });
}

function record(demo: DemoService, start: number): void {
  const flags = FLAG_FREE_RUN;
  const end = Date.now();
  const sounds = range(start, start + FIRST_PART, GAP.every).map((from) => ({
    start: from,
    end: from + GAP.every - GAP.last,
    flags,
  }));
  demo.setRecordings(TEST_ROOM, { camera: 1 }, [{ start, end, flags }]);
  const rest = { start: start + FIRST_PART, end, flags };
  demo.setRecordings(TEST_ROOM, { microphone: microphones.time }, [...sounds, rest]);
}

async function measureSearch(page: SoundTab, start: number): Promise<Figure[]> {
  const { finger, tab } = page;
  await finger.tapButton('Search');
  const [back, pause, forward] = await Promise.all(
    ['Back ten seconds', 'Pause', 'Forward ten seconds'].map((name) => finger.find(name)),
  );
  if (!back || !pause || !forward) throw new Error('The search has no controls.');
  const actions: Action[] = [];
  const act = async (kind: Action['kind'], place = pause) => {
    await finger.tap(place);
    actions.push({ kind, time: Date.now() });
  };

  const recording: Recording = { sounds: [], frames: [] };
  await waitFor('pictures at full speed', async () => {
    await tab.evaluate('takeFrames()'); // the first ones are painted for it
    await sleep(1000);
    return (await tab.evaluate<Frame[]>('takeFrames()')).length >= FRAME_RATE - 1;
  });
  await takeSound(tab); // the live sound of before, too
  let isOver = false;
  const listening = (async () => {
    while (!isOver) {
      await sleep(1000);
      const heard = await takeSound(tab);
      if (heard) recording.sounds.push(heard);
      recording.frames.push(...(await tab.evaluate<Frame[]>('takeFrames()')));
    }
  })();
  await sleep(GAPS * GAP.every);
  for (const _ of range(PAUSES)) {
    await act('pause');
    await sleep(700);
    await act('play');
    await sleep(1500);
  }
  // Twice forward and once back, so that no place is heard twice soon after each other.
  for (const seek of range(SEEKS)) {
    await act('seek', seek % 3 === 2 ? back : forward);
    await sleep(1500);
  }
  isOver = true;
  await listening;
  return describe(judge(recording, actions, start));
}

/** One at which something of the microphone was heard. */
type Moment = {
  /** In frames, between what is heard and what is shown. */
  distance: number;
  /** It was to have gone by then. */
  isLeftover: boolean;
};

function judge({ sounds, frames }: Recording, actions: readonly Action[], start: number): Moment[] {
  const moments: Moment[] = [];
  const numberAt = (time: number) =>
    (frames.findLast((frame) => frame.time <= time) ?? frames[0])?.number ?? 0;
  for (const { samples, rate, time } of sounds) {
    for (const place of range(rate / 20, samples.length - rate / 20, (LOOK_INTERVAL * rate) / 1000)) {
      const at = time + (place / rate) * 1000;
      const recordedAt = readTimeCode(samples, rate, Math.round(place), start + FIRST_PART / 2);
      const action = actions.findLast((done) => done.time <= at);
      if (recordedAt === undefined || (action && at < action.time + FADING_TIME)) continue;
      const number = frameNumberAt(recordedAt, FRAME_RATE);
      moments.push({
        distance: Math.abs(number - numberAt(at)),
        isLeftover:
          (recordedAt - start) % GAP.every > GAP.every - GAP.last + FADING_TIME ||
          action?.kind === 'pause' ||
          // A seek leads ten seconds away.
          (action?.kind === 'seek' && Math.abs(number - numberAt(action.time)) < 5 * FRAME_RATE),
      });
    }
  }
  return moments;
}

/** Of one recording that fills the whole search. All that is in memory was asked for. */
function measureFetched(application: string): Promise<Figure> {
  return SoundTab.withTestRoom((demo) => {
    const all = { start: Date.now() - SEARCHED, end: Date.now(), flags: FLAG_FREE_RUN };
    demo.setRecordings(TEST_ROOM, { microphone: microphones.time }, [all]);
    return SoundTab.use(application, demo, { panels: 1, microphone: 'time' }, async ({ finger, tab }) => {
      await finger.tapButton('Search');
      await finger.find('Pause');
      await sleep(FETCHING_TIME);
      const asked = demo.requests(urls.audio).map(({ query }) => Object.fromEntries(query));
      const frames = sumBy(asked, ({ startFrame, endFrame }) =>
        startFrame === undefined ? 0 : Number(endFrame ?? Number.POSITIVE_INFINITY) + 1 - Number(startFrame),
      );
      const { samples } = (await takeSound(tab)) ?? { samples: new Float32Array() };
      return {
        name: `sound fetched of ${SEARCHED / 3_600_000} hours after ${FETCHING_TIME / 1000} seconds`,
        value: samples.some((sample) => sample !== 0)
          ? (frames * 2 * SAMPLES_PER_FRAME) / 2 ** 20
          : Number.NaN,
        limit: 2,
        unit: 'MiB',
      };
    });
  });
}

function describe(moments: readonly Moment[]): Figure[] {
  const distances = moments.map(({ distance }) => distance).toSorted((one, other) => one - other);
  const beside = `${moments.length} moments`;
  return [
    {
      name: 'frames between recorded sound and its picture, in 99 % of all moments',
      value: distances[Math.floor(0.99 * distances.length)] ?? Number.NaN,
      limit: 2,
      unit: '',
      beside,
    },
    { name: 'the same at the worst moment', value: distances.at(-1) ?? Number.NaN, limit: 4, unit: '' },
    {
      name: `moments with sound of an old place after ${SEEKS} seeks, ${PAUSES} pauses and ${GAPS} gaps`,
      value: moments.filter(({ isLeftover }) => isLeftover).length,
      limit: 0,
      unit: '',
      beside,
    },
  ];
}
