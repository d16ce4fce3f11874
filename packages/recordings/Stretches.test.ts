/*
 * Compares `Stretches` with plain walks through the same scattered events, for sixty seeds. The
 * index joins and searches, the walks look at each event, and both must agree.
 */
import { range, sortBy, uniq } from 'es-toolkit';
import { expect, test } from 'vitest';
import { Stretches } from './Stretches';

/** Numbers below a limit that look random, and are the same in every run. */
function seededRandom(seed: number) {
  let state = seed;
  return (limit: number) => {
    // The product stays below 2 to the power of 53, so it is exact. A state of 0 would stay 0,
    // which is why the seeds begin at 1.
    state = (state * 48_271) % 2_147_483_647;
    return state % limit;
  };
}

/** Stretches in minutes that touch, overlap and repeat each other, and perhaps one that lies over all of them. */
function scatter(seed: number): { start: number; end: number }[] {
  const random = seededRandom(seed);
  const stretches = Array.from({ length: random(20) }, () => {
    const start = random(60);
    return { start, end: start + random(6) };
  });
  return random(2) ? stretches : [...stretches, { start: 0, end: 70 }];
}

const seeds = range(1, 61);
const index = (stretches: readonly { start: number; end: number }[]) =>
  new Stretches(stretches.map(({ start, end }) => ({ start: new Date(start), end: new Date(end) })));

test('a timeline fills each column of pixels in which something was recorded, and fills it once', () => {
  const column = 2;
  const [start, end] = [20, 50];
  /** Those in view. */
  const columnsOf = (from: number, to: number) =>
    range(Math.floor(from / column), Math.floor(to / column) + 1).filter(
      (place) => place >= start / column && place < end / column,
    );
  for (const seed of seeds) {
    const stretches = scatter(seed);
    const seen = index(stretches).within(start, end, column);
    const touched = stretches.flatMap((one) => columnsOf(one.start, one.end));
    // Only the expected side is sorted and rid of repeats, so a wrong order or a column filled
    // twice fails. Were stretches ending at 4 and starting at 5 not joined, both would fill column
    // 2.
    expect(seen.flatMap((one) => columnsOf(one.start, one.end))).toEqual(sortBy(uniq(touched), [Number]));
  }
});

test('a span is touched exactly when a walk through all stretches finds one that it meets', () => {
  for (const seed of seeds) {
    const stretches = scatter(seed);
    const indexed = index(stretches);
    // Goes from before the earliest start, 0, to beyond the latest end, 70, so misses on both
    // sides are tried.
    for (const time of range(-1, 72)) {
      for (const length of [0, 1, 4]) {
        const isMet = stretches.some(({ start, end }) => start <= time + length && end >= time);
        expect(indexed.touch(time, time + length)).toBe(isMet);
      }
    }
  }
});
