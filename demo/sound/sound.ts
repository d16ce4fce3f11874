import { type Dice, diceFor, pick } from '../pictures/dice';
import type { AudioDevice } from '../site/records';
import { steadyToneAt } from './steadyTone';
import { timeCodeAt } from './timeCode';

/** A noise that is heard now and then: its loudness, -1 to 1, some seconds after its beginning. */
type Noise = (seconds: number, dice: Dice) => number;

const tone = (hertz: number, seconds: number) => Math.sin(2 * Math.PI * hertz * seconds);

/** Loud at once and then dying away; half of it is left after `half` seconds. */
const fading = (seconds: number, half: number) => (seconds < 0 ? 0 : 0.5 ** (seconds / half));

/** Somebody comes, passes and goes away. */
const steps: Noise = (seconds, dice) => {
  const pace = 0.5 + dice(1) * 0.12;
  const sinceStep = seconds % pace;
  const nearness = Math.sin((Math.PI * seconds) / WINDOW) ** 2;
  const sole = (dice(100 + Math.floor(seconds * 2500)) - 0.5) * fading(sinceStep, 0.012);
  return nearness * (0.3 * tone(85, sinceStep) * fading(sinceStep, 0.03) + 0.25 * sole);
};

/** A machine that is done. */
const beeps: Noise = (seconds) => (seconds < 1.2 && seconds % 0.4 < 0.12 ? 0.07 * tone(1050, seconds) : 0);

/** The chime before an announcement, far away. */
const chime: Noise = (seconds) =>
  0.09 * tone(660, seconds) * fading(seconds, 0.35) + 0.09 * tone(528, seconds) * fading(seconds - 0.7, 0.5);

const silence: Noise = () => 0;

/** Seconds in which at most one noise is heard. */
const WINDOW = 10;

const NOISES = [steps, steps, steps, beeps, chime, silence, silence, silence, silence] as const;

/** The calm of a large building: transformers hum and air flows. It repeats every minute, which nobody hears. */
function hum(second: number, dice: Dice): number {
  const position = second * 500;
  const [before, after] = [dice(Math.floor(position)), dice(Math.floor(position) + 1)];
  const air = before + (after - before) * (position % 1) - 0.5;
  return 0.012 * tone(100, second) + 0.006 * tone(200, second) + 0.03 * air;
}

/** The loudness of a sample, -1 to 1, counted since 1970. */
type Source = (sample: number, sampleRate: number) => number;

function roomOf(name: string): Source {
  const room = diceFor(name, 0);
  let window: number | undefined;
  let dice = room;
  let noise: Noise = silence;
  return (sample, sampleRate) => {
    const second = sample / sampleRate;
    if (window !== Math.floor(second / WINDOW)) {
      window = Math.floor(second / WINDOW);
      dice = diceFor(name, window);
      noise = pick(dice, 0, NOISES);
    }
    return hum(second % 60, room) + noise(second % WINDOW, dice);
  };
}

const testSounds: Record<NonNullable<AudioDevice['testSound']>, Source> = {
  tone: steadyToneAt,
  time: timeCodeAt,
};

export type Microphone = Pick<AudioDevice, 'name' | 'testSound'>;

/** Where the sample of a moment stands among all since 1970. */
export const sampleAt = (time: number, sampleRate: number): number => Math.floor((time * sampleRate) / 1000);

/**
 * What a microphone hears from one moment to another: samples of 16 bits with a sign, the lower byte first, one
 * channel. The same moment always sounds the same, and pieces that follow each other join without a gap.
 */
export function soundBetween(
  { name, testSound }: Microphone,
  start: number,
  end: number,
  sampleRate = 8000,
): Buffer {
  const [first, last] = [sampleAt(start, sampleRate), sampleAt(end, sampleRate)];
  const samples = Buffer.alloc(2 * Math.max(0, last - first));
  const source = testSound ? testSounds[testSound] : roomOf(name);
  for (let sample = first; sample < last; sample++)
    samples.writeInt16LE(Math.round(source(sample, sampleRate) * 32_767), 2 * (sample - first));
  return samples;
}
