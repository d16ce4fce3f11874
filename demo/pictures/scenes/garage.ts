/*
 * Sets up an underground garage: a lane along z with parked cars, marked places and pillars on
 * both sides. Dice decide which places are taken and how the cars are painted. Cars drive through
 * the lane in both directions, while visitors walk along its edges.
 */
import { later, together } from '../acts/Act';
import { drive, PAINTS } from '../acts/drive';
import { walk } from '../acts/walk';
import { diceFor, pick } from '../dice';
import { many } from '../many';
import { car } from '../props/car';
import { ceilingLamp } from '../props/indoors';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block } from '../space/solids';
import { ground, large, sideWall, stripe, wall } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

/**
 * One set of dice for both sides; adding `side` to the number keeps the rolls for left and right
 * apart.
 */
const dice = diceFor('garage', 2);
/**
 * The z of the middle of each place, from 1 to 28. The lines lie half a place, 1.35, before it.
 */
const PLACES = many(11, (index) => 1 + index * 2.7);

/** The parked cars on the left (-1) or the right (1), with their noses towards the lane. */
const parked = (side: 1 | -1): Thing[] =>
  PLACES.filter((z) => dice(z * 10 + side) < 0.66).map((z) =>
    thing(car(pick(dice, z * 20 + side, PAINTS), false), [side * 5.4, 0, z], (-side * Math.PI) / 2),
  );

/**
 * The pillars come in pairs, at x -3 for an even index and 3 for an odd one. Their z starts at 1 +
 * 1.35 = 2.35 and grows by 8.1, three places, so they stand on the lines between cars: index 5
 * gives 18.55, midway between 17.2 and 19.9.
 */
export const garage: Scene = {
  view: { eye: [-1.6, 2.65, -4.4], target: [0.5, 0.7, 5], angle: 84 },
  // `indoors` gives a darkness of 0 without a clock, so the 1 has to come after the spread to
  // replace it.
  light: () => ({
    ...indoors({
      ambient: [0.6, 0.63, 0.6],
      lamps: lampsAt({ tint: [0.7, 0.74, 0.65], reach: 3 }, [0, 2.7, 0], [0, 2.7, 8], [0, 2.7, 16]),
      haze: { color: [38, 43, 42], reach: 24 },
    }),
    darkness: 1, // cars have their lamps on
  }),
  // The marked places run from x 2.8 to 8 on both sides, and the cars stand in their middle, at
  // 5.4.
  build: () => ({
    surfaces: [
      large(ground('#7b7f7e', [-9, 0, -8], [18, 45])),
      large(ground('#8d918f', [-9, 2.9, -8], [18, 45])),
      large(sideWall('#9a9d98', [-8, 0, -8], [45, 2.9])),
      large(sideWall('#9a9d98', [8, 0, -8], [45, 2.9])),
      large(wall('#8d918f', [-9, 0, 33], [18, 2.9])),
      sideWall('#3d7a62', [-7.98, 0.9, -8], [41, 0.5]),
      sideWall('#3d7a62', [7.98, 0.9, -8], [41, 0.5]),
      ...PLACES.map((z) => stripe('#d4d6d0', [-8, 0, z - 1.35], [-2.8, 0, z - 1.35], 0.1)),
      ...PLACES.map((z) => stripe('#d4d6d0', [2.8, 0, z - 1.35], [8, 0, z - 1.35], 0.1)),
      ...many(8, (index) => ceilingLamp([0, 2.89, index * 4], [0.22, 1.6])),
      wall('#2aa65a', [-0.5, 2.2, 32.9], [1, 0.4], { glow: 'always' }),
    ],
    things: [
      ...parked(-1),
      ...parked(1),
      ...copies(
        [block('#d8b437', [0, 0, 0], [0.5, 0.9, 0.5]), block('#a5a8a3', [0, 0.9, 0], [0.5, 2, 0.5])],
        ...many(8, (index): Point => [index % 2 ? 3 : -3, 0, 2.35 + Math.floor(index / 2) * 8.1]),
      ),
    ],
  }),
  acts: [
    drive({ vehicle: 'car', speed: 3.5 }, [0.9, 0, 31], [1, 0, -9]),
    together(
      drive({ vehicle: 'car', speed: 3.5 }, [-0.9, 0, -10], [-0.9, 0, 30]),
      later(5, walk({ who: 'visitor' }, [1.9, 0, 26], [2, 0, 1], [1.6, 0, -6])),
    ),
    walk({ who: 'visitor' }, [-1.8, 0, -6], [-1.9, 0, 32]),
  ],
};
