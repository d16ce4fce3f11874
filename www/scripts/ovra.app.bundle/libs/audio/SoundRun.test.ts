import { expect, test } from 'vitest';
import { findClick, steadyToneAt } from '../../../../../demo/sound/steadyTone';
import { SoundRun } from './SoundRun';

const RATE = 48_000;

/** What lies between the departures of a fade and those of a step, in a tone that is a quarter of the loudest. */
const CLICK = 0.001;

const tone = (first: number, length: number) =>
  Float32Array.from({ length }, (_, index) => steadyToneAt(first + index, RATE));

test('sound in pieces begins, goes on and ends without a click', async () => {
  const context = new OfflineAudioContext(1, RATE, RATE);
  const run = new SoundRun(context, 0.1);
  let length = 0;
  for (const piece of [100, 4800, 333, 7000, 1, 12_000]) {
    run.append(tone(length, piece));
    length += piece;
  }
  const samples = (await context.startRendering()).getChannelData(0);
  const heard = samples.findLastIndex((sample) => sample !== 0) - samples.findIndex((sample) => sample !== 0);
  expect(Math.abs(heard - length)).toBeLessThan(20); // a fade begins and ends with next to nothing
  expect(findClick([...samples], RATE).departure).toBeLessThan(CLICK);
});
