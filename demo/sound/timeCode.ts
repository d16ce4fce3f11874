/**
 * Sound that tells when it was recorded, as numbered frames do. It is a chord of six tones. Where they stand to each
 * other changes slowly, and is the same again only after `PERIOD`. Neither another loudness nor another rate nor a speed
 * that is a little off changes that. No import of Node.js here: browser tests read the times back.
 */

/** In seconds. */
const PERIOD = 6400;

/**
 * How often a second three neighbouring tones come back to where they stood to each other, from the lowest three up: the
 * first tell the time within a tenth of a second, the last all of the period. No step is so large that noise could
 * take one place for the next.
 */
const BEATS = [10, 1 / 4, 1 / 160, 1 / PERIOD] as const;

/** Between two tones, in hertz. */
const DISTANCE = 400;

/** In hertz, the lowest first. */
const TONES = [500, 500 + DISTANCE];
for (const beat of BEATS) TONES.push(2 * (TONES.at(-1) ?? 0) - (TONES.at(-2) ?? 0) + beat);

const LOUDNESS = 0.08;

/** The loudness of a sample, from -1 to 1; a whole number of samples a second keeps the tones clean. */
export function timeCodeAt(sample: number, sampleRate: number): number {
  const seconds = (sample % (PERIOD * sampleRate)) / sampleRate;
  let loudness = 0;
  // The sine of a small angle takes a tenth of the time.
  for (const tone of TONES) loudness += LOUDNESS * Math.sin(2 * Math.PI * ((tone * seconds) % 1));
  return loudness;
}

/** Seconds of sound around a moment that tell its time. */
const WINDOW = 0.02;

/** How much louder one tone may be than another. Where two times are heard at once, some tones cancel each other out. */
const UNEVEN = 1.5;

/** By how much of its own period a tone may be off. */
const OFF = 0.1;

/** How much louder it may be on one side of a moment than on the other, where sound fades in or out. */
const LOPSIDED = 10;

type Filter = { cosines: Float64Array; sines: Float64Array };

/** They take a tone out of the sound around a moment, for each rate. */
const filters = new Map<number, Filter[]>();

function createFilters(rate: number): Filter[] {
  const reach = Math.round((WINDOW / 2) * rate);
  const wave = (tone: number, form: (angle: number) => number) =>
    Float64Array.from({ length: 2 * reach + 1 }, (_, index) => {
      const fade = 1 + Math.cos((Math.PI * (index - reach)) / reach);
      return (fade / reach) * form((2 * Math.PI * tone * (index - reach)) / rate);
    });
  return TONES.map((tone) => ({ cosines: wave(tone, Math.cos), sines: wave(tone, Math.sin) }));
}

/** From -0.5 to 0.5. */
const toNearestTurn = (turns: number) => turns - Math.round(turns);

function isAtEdge(samples: ArrayLike<number>, rate: number, index: number): boolean {
  let [before, after] = [0, 0];
  for (let distance = 1; distance <= (WINDOW / 2) * rate; distance++) {
    before = Math.max(before, Math.abs(samples[index - distance] ?? 0));
    after = Math.max(after, Math.abs(samples[index + distance] ?? 0));
  }
  return before > LOPSIDED * after || after > LOPSIDED * before;
}

/**
 * When a sample was recorded, in milliseconds since 1970 and far more exactly than one of them. Of all the times that
 * sound like that, this is the one closest to `near`. Nothing where the sound tells no time: in silence, at its edges,
 * and while two times are heard at once.
 */
export function readTimeCode(
  samples: ArrayLike<number>,
  rate: number,
  index: number,
  near: number,
): number | undefined {
  if (isAtEdge(samples, rate, index)) return undefined;
  const found = filters.get(rate) ?? createFilters(rate);
  filters.set(rate, found);
  const tones = found.map(({ cosines, sines }) => {
    const first = index - (cosines.length - 1) / 2;
    let [x, y] = [0, 0];
    for (let place = 0; place < cosines.length; place++) {
      const sample = samples[first + place] ?? 0;
      x += sample * (sines[place] ?? 0);
      y += sample * (cosines[place] ?? 0);
    }
    return { loudness: Math.hypot(x, y), turns: Math.atan2(y, x) / (2 * Math.PI) };
  });
  const loudnesses = tones.map(({ loudness }) => loudness);
  const quietest = Math.min(...loudnesses);
  if (quietest < LOUDNESS / 20 || Math.max(...loudnesses) > UNEVEN * quietest) return undefined;

  const turns = tones.map((tone) => tone.turns);
  const turnsOf = (tone: number) => turns[tone] ?? 0;
  const clues = [
    ...BEATS.map((perSecond, tone) => ({
      perSecond,
      turns: turnsOf(tone) - 2 * turnsOf(tone + 1) + turnsOf(tone + 2),
    })).reverse(),
    { perSecond: DISTANCE, turns: turnsOf(1) - turnsOf(0) },
  ];
  // Each clue is more exact than the one before, which tells which of its turns it is.
  const refine = (seconds: number, clue: { perSecond: number; turns: number }) =>
    seconds + toNearestTurn(clue.turns - clue.perSecond * seconds) / clue.perSecond;
  const seconds = clues.reduce(refine, 0);
  const isOff = TONES.some((tone, place) => Math.abs(toNearestTurn(turnsOf(place) - tone * seconds)) > OFF);
  if (isOff) return undefined;
  return near + toNearestTurn((1000 * seconds - near) / (1000 * PERIOD)) * 1000 * PERIOD;
}
