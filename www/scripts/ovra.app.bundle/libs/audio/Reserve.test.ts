import { expect, test } from 'vitest';
import { Reserve } from './Reserve';

const TARGET = 375;

/**
 * Lets pieces of a tenth of a second arrive for some minutes, with a clock that is a little off and a network that delays
 * each piece a little differently. Gives the reserve at the end, and what was skipped.
 */
function play(clock: number, start: number, minutes: number) {
  const reserve = new Reserve(TARGET);
  let [length, skipped] = [start, 0];
  for (let now = 0; now < minutes * 60_000; now += 100) {
    const delay = (now / 100) % 7 === 0 ? 60 : 0;
    const surplus = reserve.measure(length - delay, now + delay);
    skipped += surplus;
    length += 100 * clock - 100 * reserve.speed - surplus;
  }
  return { length, skipped };
}

test.each([
  { clock: 1.001, start: TARGET },
  { clock: 0.999, start: TARGET },
  { clock: 1, start: TARGET + 200 },
  { clock: 1, start: TARGET - 200 },
])('with the clock $clock, a reserve of $start ms comes to what it should be', (given) => {
  const { length, skipped } = play(given.clock, given.start, 10);
  expect(Math.abs(length - TARGET)).toBeLessThan(25);
  expect(skipped).toBe(0);
});

test('much more than needed is skipped in one jump, once it has been of no use for five seconds', () => {
  expect(play(1, TARGET + 600, 4 / 60)).toMatchObject({ skipped: 0 });
  const { length, skipped } = play(1, TARGET + 600, 6 / 60);
  expect(skipped).toBeGreaterThan(450);
  expect(Math.abs(length - TARGET)).toBeLessThan(100);
});
