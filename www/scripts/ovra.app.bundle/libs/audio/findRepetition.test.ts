/*
 * Checks how many samples at the end of an old sound a new head repeats, and what decides where
 * many lengths fit.
 */
import { expect, test } from 'vitest';
import { findRepetition } from './findRepetition';

/**
 * The same in each run, but without a steady stretch, so that only the true place fits: a head
 * from sample 300 repeats 1000 - 300 = 700.
 */
const noise = Float32Array.from({ length: 2000 }, (_, index) => Math.sin(index ** 2));
const silence = new Float32Array(2000);

test.each([
  { what: 'the end of the old sound', old: noise.slice(0, 1000), head: noise.slice(800), found: 200 },
  {
    what: 'a part of it, with more to come',
    old: noise.slice(0, 1000),
    head: noise.slice(300, 500),
    found: 700,
  },
  { what: 'other sound', old: noise.slice(0, 1000), head: noise.slice(1000), found: undefined },
  { what: 'silence like before', old: silence, head: silence.slice(0, 500), found: 320 },
])('a head that is $what repeats $found samples', ({ old, head, found }) => {
  expect(findRepetition(old, head, 320)).toBe(found);
});
