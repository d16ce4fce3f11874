/*
 * Feeds whole streams of made-up frames to `Delay` and asks only about the last one, so each case
 * shows what the lags before it have taught the measure.
 */
import { expect, test } from 'vitest';
import { Delay } from './Delay';

const HOUR = 3_600_000;

/** Milliseconds since the start of a stream: when a frame was taken, by the recorder's clock, and when it came. */
type Frame = [time: number, now: number];

/**
 * `at` runs from 0 to 59,900.
 */
const every100ms = (frameAt: (at: number) => Frame): Frame[] =>
  Array.from({ length: 600 }, (_, index) => frameAt(index * 100));

// Read ever later, the last frame lags 59,900 * 0.05 = 2995 ms. The slow clock ends 14,975 ms
// behind, but over more than eight hours, which the allowed drift has to cover.
test.each<{ stream: string; frames: Frame[]; isTooLong: boolean }>([
  { stream: 'comes steadily', frames: every100ms((at) => [at, at]), isTooLong: false },
  { stream: 'is read ever later', frames: every100ms((at) => [at, at * 1.05]), isTooLong: true },
  {
    stream: 'has a slow clock',
    frames: every100ms((at) => [at * 500 * 0.9995, at * 500]),
    isTooLong: false,
  },
  { stream: 'counts whole seconds', frames: every100ms((at) => [at - (at % 1000), at]), isTooLong: false },
  {
    stream: 'has its clock set back',
    frames: every100ms((at) => [at < 30_000 ? at : at - HOUR, at]),
    isTooLong: false,
  },
  {
    stream: 'has its clock set forward and is read late ever since',
    frames: every100ms((at) => [at < 10_000 ? at : at + HOUR, at < 20_000 ? at : at + 3000]),
    isTooLong: true,
  },
])('the last frame of a stream that $stream is too late for live: $isTooLong', ({ frames, isTooLong }) => {
  const delay = new Delay();
  for (const frame of frames) delay.note(...frame);
  expect(delay.isTooLong(...(frames.at(-1) ?? [0, 0]))).toBe(isTooLong);
});
