import { FLAG_ALARM, FLAG_FREE_RUN, FLAG_MOTION } from '../www/scripts/api-v2/head/metadataFlags';
import { diceFor, pick } from './pictures/dice';
import type { Stretch } from './steering';

/** No import of Node.js here: browser tests make the same stretches. */

/**
 * So many stretches of all kinds, in order and with gaps between them, the same for each seed. They last whole seconds,
 * so a span needs two for each.
 */
export function scatterStretches(seed: number, count: number, start: number, end: number): Stretch[] {
  const room = (end - start) / count;
  const wholeSecond = (time: number) => Math.floor(time / 1000) * 1000;
  return Array.from({ length: count }, (_, index) => {
    const dice = diceFor(`${seed}`, index);
    const from = wholeSecond(start + (index + 0.3 * dice(0)) * room);
    const to = wholeSecond(from + room * (0.3 + 0.4 * dice(2)));
    return {
      start: from,
      end: Math.max(from + 1000, to),
      flags: pick(dice, 1, [FLAG_FREE_RUN, FLAG_MOTION, FLAG_ALARM, FLAG_MOTION | FLAG_ALARM]),
    };
  });
}
