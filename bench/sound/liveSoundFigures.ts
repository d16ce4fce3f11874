/*
 * Listens to live sound for ten minutes from recorders whose clocks run slightly fast or slow.
 * Each clock has a demo service of its own with two pages on it: one hears a steady tone, in which
 * gaps and clicks stand out, and the other a time code, which tells how late the sound is. The
 * results of both pages become four figures for each clock.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { mean, range } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { soundBetween } from '../../demo/sound/sound';
import { findClick } from '../../demo/sound/steadyTone';
import { readTimeCode } from '../../demo/sound/timeCode';
import type { HeardSound } from '../../test/node/listen';
import type { Figure } from '../Figure';
import { SoundTab } from './SoundTab';

const PANELS = 4;
const MINUTES = 10;
const STALL = 3000;

/** Milliseconds in which sound has to recover from that. */
const RECOVERY = 10_000;

/**
 * Over ten minutes 0.1 % adds up to 600 ms, by which the delay would drift if playback made no
 * correction.
 */
const CLOCKS = [
  { rate: 1.001, name: 'a clock 0.1 % fast' },
  { rate: 0.999, name: 'a clock 0.1 % slow' },
];

/** Live sound beside video, from recorders whose clocks differ from the listener's. All of them are heard at once. */
export async function measureLiveSound(application: string): Promise<Figure[]> {
  const figures = await Promise.all(
    CLOCKS.map(({ rate, name }) =>
      SoundTab.withTestRoom(async (demo) => {
        // Set before either page opens, so both hear the changed clock from their first sample.
        demo.setSoundClock(rate);
        const [tone, delays] = await Promise.all([
          listenToTone(application, demo),
          readDelays(application, demo),
        ]);
        return describe(name, tone, delays);
      }),
    ),
  );
  return figures.flat();
}

type Tone = { dropouts: number; departure: number; rate: number };

async function listenToTone(application: string, demo: DemoService): Promise<Tone> {
  return SoundTab.use(application, demo, { panels: PANELS, microphone: 'tone' }, async (page) => {
    const tone: Tone = { dropouts: 0, departure: 0, rate: 0 };
    let before = new Float32Array();
    await page.listen(MINUTES * 60_000, ({ samples, rate }) => {
      // The last two samples of the piece before are put in front, so that a jump at the seam lies
      // within one array and can be found.
      const joined = new Float32Array([...before, ...samples]);
      tone.rate = rate;
      tone.dropouts += countDropouts(joined, rate);
      tone.departure = Math.max(tone.departure, findClick(joined, rate).departure);
      before = samples.slice(-2);
    });
    return tone;
  });
}

/** Stretches of a millisecond or more without sound, which a tone never has by itself. */
function countDropouts(samples: Float32Array, rate: number): number {
  // At 48,000 samples a second this is 48.
  const shortest = Math.round(rate / 1000);
  let [dropouts, silent] = [0, 0];
  for (const sample of samples) {
    silent = Math.abs(sample) < 0.002 ? silent + 1 : 0;
    // Compares for equality, so a stretch counts once, at the moment it becomes long enough: 4,800
    // silent samples are one dropout, not a hundred. A tone crosses zero too briefly to get there.
    if (silent === shortest) dropouts += 1;
  }
  return dropouts;
}

/** Milliseconds between a sound and the moment at which it is heard. */
type Delays = { minutes: readonly number[]; afterStall: number };

async function readDelays(application: string, demo: DemoService): Promise<Delays> {
  return SoundTab.use(application, demo, { panels: PANELS, microphone: 'time' }, async (page) => {
    const readDelay = async (milliseconds: number) => {
      const delays: number[] = [];
      await page.listen(milliseconds, (heard) => delays.push(...delaysIn(heard)));
      return mean(delays);
    };
    const minutes: number[] = [];
    // The means follow each other without a pause; only the first and the last enter the figures.
    for (const _ of range(MINUTES)) minutes.push(await readDelay(60_000));
    demo.pauseSound();
    await sleep(STALL);
    demo.resumeSound();
    // What is heard during the recovery is thrown away, so that the two seconds after it show the
    // delay on which playback has settled.
    await page.listen(RECOVERY, () => {});
    return { minutes, afterStall: await readDelay(2000) };
  });
}

/** Read ten times a second. */
function delaysIn({ samples, rate, time }: HeardSound): number[] {
  // Keeps a twentieth of a second away from both ends, so there is sound on either side of each
  // place. A piece of 48,000 samples at that rate is read at 2,400, 7,200 and so on up to 40,800,
  // which makes nine places.
  return range(rate / 20, samples.length - rate / 20, rate / 10).flatMap((place) => {
    const index = Math.round(place);
    const heardAt = time + (index / rate) * 1000;
    const recordedAt = readTimeCode(samples, rate, index, heardAt);
    // A place without a readable time is left out, since any number for it would distort the mean.
    return recordedAt === undefined ? [] : [heardAt - recordedAt];
  });
}

function describe(clock: string, tone: Tone, { minutes, afterStall }: Delays): Figure[] {
  const now = Date.now();
  // One second of the same tone straight from its source, at the rate last heard. Its own largest
  // departure is the measure for the clicks, as even a faultless tone has some.
  const clean = soundBetween({ name: 'Tone', testSound: 'tone' }, now, now + 1000, tone.rate);
  const samples = Float32Array.from(
    { length: clean.length / 2 },
    (_, index) => clean.readInt16LE(2 * index) / 32_768,
  );
  const [first = 0] = minutes;
  // Relative to the first minute and without sign, so a shrinking delay counts like a growing one:
  // 200 ms and then 230 ms make 15 %, above the limit.
  const compare = (delay: number) => ({
    value: Math.abs(delay / first - 1) * 100,
    limit: 10,
    unit: '%',
    beside: `${first.toFixed()} : ${delay.toFixed()} ms`,
  });
  return [
    {
      name: `dropouts in ${MINUTES} minutes of live sound, ${clock}`,
      value: tone.dropouts,
      limit: 0,
      unit: '',
    },
    {
      name: `the largest click in them, against the same tone in one buffer, ${clock}`,
      value: tone.departure / findClick(samples, tone.rate).departure,
      limit: 4,
      unit: '×',
    },
    {
      name: `change of the delay from the first minute to the last, ${clock}`,
      ...compare(minutes.at(-1) ?? 0),
    },
    { name: `the same ten seconds after a stall of three, ${clock}`, ...compare(afterStall) },
  ];
}
