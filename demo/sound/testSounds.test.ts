/*
 * Records the two test sounds, changes them as playback might, and checks what `readTimeCode` and
 * `findClick` make of them.
 */
import { expect, test } from 'vitest';
import { soundBetween } from './sound';
import { findClick } from './steadyTone';
import { readTimeCode } from './timeCode';

const start = new Date(2025, 11, 4, 12).getTime();

const record = (testSound: 'time' | 'tone', seconds: number, rate: number): Float32Array => {
  const bytes = soundBetween({ name: 'Test', testSound }, start, start + 1000 * seconds, rate);
  return Float32Array.from(new Int16Array(new Uint8Array(bytes).buffer), (sample) => sample / 32_768);
};

/** What an output at 48,000 samples a second gets of the time, by straight lines between 8000 recorded ones. */
function hearTime({ seconds = 20, speed = 1, loudness = 1 }): Float32Array {
  // A second more than asked for, because 20 seconds at 1.005 times the speed read 20.1 seconds of
  // the recording.
  const samples = record('time', seconds + 1, 8000);
  return Float32Array.from({ length: 48_000 * seconds }, (_, index) => {
    // Six output samples go to each recorded one: at normal speed, index 9 lies at 1.5, halfway
    // between samples 1 and 2.
    const place = (index * speed) / 6;
    const before = samples[Math.floor(place)] ?? 0;
    const after = samples[Math.floor(place) + 1] ?? 0;
    return loudness * (before + (after - before) * (place % 1));
  });
}

test.each([
  { what: 'as it was recorded' },
  { what: 'half a percent too fast', speed: 1.005 },
  { what: 'half a percent too slow', speed: 0.995 },
  { what: 'quietly', loudness: 0.2 },
])('sound that is played $what tells its time', ({ speed = 1, ...given }) => {
  const heard = hearTime({ speed, ...given });
  for (let index = 1000; index < heard.length - 1000; index += 9973) {
    // The hint is 40 minutes off, yet within half of the 6400 seconds after which the chord
    // repeats, so it still leads to the right time.
    const time = readTimeCode(heard, 48_000, index, start + 40 * 60_000);
    expect(Math.abs((time ?? 0) - (start + (index * speed) / 48))).toBeLessThan(0.5);
  }
});

test('in silence, just before a sound and in a mixture of two times there is none', () => {
  const heard = hearTime({ seconds: 8 });
  // The second sound is 150,001 samples, or about 3.1 seconds, ahead of the first.
  const mixed = heard.map((sample, index) => (sample + (heard[index + 150_001] ?? 0)) / 2);
  const times = Array.from({ length: 100 }, (_, place) =>
    readTimeCode(mixed, 48_000, 2000 * (place + 1), start),
  );
  expect(times.filter((time) => time !== undefined)).toEqual([]);
  const beginning = heard.map((sample, index) => (index < 2400 ? 0 : sample));
  // Sound begins at 2400 and the reader looks 480 samples to either side: around 1000 it finds
  // only silence, around the others an edge.
  for (const index of [1000, 2200, 2350])
    expect(readTimeCode(beginning, 48_000, index, start)).toBeUndefined();
});

test('a single sample that is left out shows as a click', () => {
  const heard = record('tone', 1, 48_000);
  const cut = heard.filter((_, index) => index !== 24_007);
  expect(findClick(cut, 48_000).index).toBeCloseTo(24_007, -1);
  expect(findClick(cut, 48_000).departure).toBeGreaterThan(4 * findClick(heard, 48_000).departure);
});
