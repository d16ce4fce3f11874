import { diceFor } from '../../demo/pictures/dice';

export type Chance = () => number;

/** Numbers from 0 up to 1, the same ones at every run. */
export function createChance(name: string, game = 0): Chance {
  const dice = diceFor(name, game);
  let throws = 0;
  return () => dice(throws++);
}
