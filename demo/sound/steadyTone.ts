/** A tone without a beginning or an end, in which every click shows. No import of Node.js here: browser tests read it. */

/** In hertz; a whole number, so that it begins anew with each second. */
const TONE = 440;

const LOUDNESS = 0.25;

/** The loudness of a sample, from -1 to 1. */
export const steadyToneAt = (sample: number, sampleRate: number): number =>
  LOUDNESS * Math.sin((2 * Math.PI * TONE * (sample % sampleRate)) / sampleRate);

/** The largest departure of a sample from what the two before it predict. */
export function findClick(samples: ArrayLike<number>, rate: number): { departure: number; index: number } {
  const factor = 2 * Math.cos((2 * Math.PI * TONE) / rate);
  const click = { departure: 0, index: 0 };
  for (let index = 2; index < samples.length; index++) {
    const predicted = factor * (samples[index - 1] ?? 0) - (samples[index - 2] ?? 0);
    const departure = Math.abs((samples[index] ?? 0) - predicted);
    if (departure > click.departure) Object.assign(click, { departure, index });
  }
  return click;
}
