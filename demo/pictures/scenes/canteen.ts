/*
 * Sets up a canteen with six tables, a serving counter and a cook, in a room around the origin
 * over which the camera hangs. Guests and a worker come in through the door, follow their way
 * between the tables or to the counter and leave by the same door. Their common way in is spread
 * forwards at the start of a path and reversed at its end; `toReversed` makes a copy, so the
 * shared points keep their order for the other walks.
 */
import { later, together } from '../acts/Act';
import { outfitOf, walk } from '../acts/walk';
import { diceFor } from '../dice';
import { many } from '../many';
import { chair, plant, table } from '../props/indoors';
import { person } from '../props/person';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, plate } from '../space/solids';
import { ground, joint, large, sideWall, wall } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Lies 0.01 in front of the wall at z 6. The same face is painted among the surfaces and given to
 * the walks as their doorway, so the two can't drift apart.
 */
const HALL = wall('#30383d', [3.4, 0, 5.99], [1.1, 2.1]);

/** From the hall through the door. */
const IN: Point[] = [
  [3.9, 0, 7.5],
  [2.3, 0, 3],
];

/** A table with two chairs on each side. */
const seats = (x: number, z: number): Thing[] => [
  thing(table('#cfc0a6', [1.6, 0.74, 0.85]), [x, 0, z]),
  ...copies(chair('#4c6a80'), [x - 0.4, 0, z - 0.7], [x + 0.4, 0, z - 0.7]),
  ...[-0.4, 0.4].map((aside) => thing(chair('#b5643f'), [x + aside, 0, z + 0.7], Math.PI)),
];

/**
 * Built around its own origin and placed as one thing. The two kinds of dishes alternate along z
 * (-1.5, -0.95, -0.3, 0.25 and so on) and stand on the top, at 0.95 + 0.05 = 1. The lit-coloured
 * front faces left, towards the tables.
 */
const counter = [
  block('#8b9497', [0, 0, 0], [0.8, 0.95, 5.2]),
  block('#d3d7d8', [0, 0.95, 0], [0.9, 0.05, 5.3]),
  ...many(3, (index) => block('#7b2f28', [0, 1, -1.5 + index * 1.2], [0.35, 0.12, 0.5])),
  ...many(3, (index) => block('#c7a04a', [0, 1, -0.95 + index * 1.2], [0.35, 0.1, 0.4])),
  plate('#e6c88a', [-0.41, 0.6, 0], [4.6, 0.3], 'left'),
];

/** Seen from the middle of the ceiling by a fisheye camera. */
export const canteen: Scene = {
  view: { eye: [0, 3.1, 0], target: [0, 0, 0.001], angle: 'fisheye' },
  // The clock changes just the darkness, which matters for the windows; the lamps and the ambient
  // light stay the same. At 20:00 the darkness is 1 - 0.5 / 1.5, about 0.67.
  light: (clock) =>
    indoors({
      ambient: [0.8, 0.79, 0.76],
      lamps: lampsAt(
        { tint: [0.3, 0.28, 0.22], reach: 2.4 },
        [-3, 2.9, -3],
        [3, 2.9, -3],
        [-3, 2.9, 3],
        [3, 2.9, 3],
      ),
      haze: { color: [120, 120, 115], reach: 60 },
      clock,
    }),
  // The floor and walls must come before the joints, windows and doorway that lie on them. The
  // cook stands at x 4.7, between the counter top, which ends at 4.35, and the wall at 5.5.
  build: () => ({
    surfaces: [
      large(ground('#a08d74', [-5.5, 0, -6], [11, 12])),
      ...many(14, (index) => joint([-5.5 + index * 0.8, 0, -6], [-5.5 + index * 0.8, 0, 6])),
      large(sideWall('#d9d8d0', [-5.5, 0, -6], [12, 3.05])),
      large(sideWall('#7fa08f', [5.5, 0, -6], [12, 3.05])),
      large(wall('#d9d8d0', [-5.5, 0, -6], [11, 3.05])),
      large(wall('#d9d8d0', [-5.5, 0, 6], [11, 3.05])),
      ...many(4, (index) =>
        sideWall('#b7cfdd', [-5.49, 0.9, -4.5 + index * 2.5], [1.9, 1.6], { glow: 'day' }),
      ),
      HALL,
    ],
    things: [
      ...[-1.8, 1.4, 4.2].flatMap((z) => [...seats(-2.6, z), ...seats(0.4, z)]),
      thing(counter, [3.9, 0, -1.2]),
      thing(
        person(
          { ...outfitOf('visitor', diceFor('cook', 3)), top: '#eceeee', hair: '#eceeee' },
          'standing',
          true,
        ),
        [4.7, 0, -1],
        -Math.PI / 2,
      ),
      plant([-4.8, 0, 5.3]),
      plant([-4.8, 0, -5.3]),
    ],
  }),
  acts: [
    walk(
      { who: 'visitor', doorway: HALL },
      ...IN,
      [2.9, 0, -0.4],
      7,
      [1.9, 0, 2.7],
      [-1.1, 0, 2.8],
      5,
      ...IN.toReversed(),
    ),
    together(
      walk(
        { who: 'visitor', doorway: HALL },
        ...IN,
        [2.2, 0, -3.5],
        [-4.4, 0, -3.6],
        [-4.4, 0, 2],
        6,
        [-4.2, 0, 2.8],
        ...IN.toReversed(),
      ),
      later(5, walk({ who: 'worker', doorway: HALL }, ...IN, [2.9, 0, -2], 9, ...IN.toReversed())),
    ),
  ],
};
