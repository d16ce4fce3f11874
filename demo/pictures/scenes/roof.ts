/*
 * Shows a flat roof above a town, with the roof itself at height 0 and the houses standing far
 * below. The scene is made of fixed parts, a skyline drawn from numbered dice throws, and two
 * acts. The flock is an act written out here: it works out each bird from the seconds gone by and
 * keeps no state. The light by the hut door is set apart from the lamp that seems to give it, so
 * the two have to be moved together.
 */
import type { Act } from '../acts/Act';
import { walk } from '../acts/walk';
import { diceFor } from '../dice';
import { many } from '../many';
import { house } from '../props/outdoors';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { bar, block, face, flat, plate, tube } from '../space/solids';
import { ground, joint, large } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Used for the whole skyline by throw number, so a house's place and size don't depend on the
 * order in which they are asked for.
 */
const dice = diceFor('roof', 8);
/**
 * Foot of the houses, 18 metres below the roof.
 */
const STREET = -18;

/** A bird whose wings beat; it flies along z. */
function bird(at: Point, beat: number): Thing {
  // A triangle from the body out to the tip and back. Only the tip moves: a positive `beat` lifts
  // it, a negative one lowers it.
  const wing = (side: number): Point[] => [
    [0, 0, 0.14],
    [side * 0.62, beat, 0],
    [0, 0, -0.14],
  ];
  // Each wing appears twice, the second time with its points in reverse order, which makes that
  // face look the other way. So a wing has a face for the view from above and one for the view
  // from below.
  const faces = [-1, 1].flatMap((side) => [wing(side), wing(side).toReversed()]);
  return thing(
    faces.map((points) => flat(face('#3a3f45', points))),
    at,
    Math.PI / 2,
    { hasShadow: false },
  );
}

/**
 * In 11 seconds at 4 metres a second the first bird goes from x -16 to 28, and the fifth follows
 * 4.4 metres behind.
 */
const flock: Act = {
  lasts: 11,
  show: (seconds, chance) =>
    many(5, (index) => {
      // Three levels 0.7 apart, a chance share for each bird, and a slow bob. Adding `index`
      // inside the sine keeps the birds from rising and falling together.
      const height = 5.6 + (index % 3) * 0.7 + chance(index) + Math.sin(seconds + index) * 0.2;
      return bird(
        [-16 + seconds * 4 - index * 1.1, height, 12 + (index % 2) * 1.6],
        Math.sin(seconds * 9 + index * 2) * 0.28,
      );
    }),
};

/**
 * The door stands 0.01 and the lamp 0.03 off the wall at z -1.5, so that neither lies in its
 * plane.
 */
const hut = [
  block('#c0bdb4', [0, 0, 0], [3.4, 2.7, 3]),
  block('#757d82', [0, 2.7, 0], [3.7, 0.15, 3.3]),
  plate('#4d7391', [-0.6, 1.05, -1.51], [1, 2.1], 'back'),
  plate('#ffe9b8', [-0.6, 2.35, -1.53], [0.35, 0.14], 'back', { glow: 'night', halo: 1.6 }),
];

const ventilation = [
  block('#b4babb', [0, 0.15, 0], [1.9, 1.2, 1.5]),
  ...many(4, (index) => plate('#7d8588', [0, 0.4 + index * 0.25, -0.76], [1.6, 0.08], 'back')),
  tube('#4d555a', [0, 1.35, 0], [0, 1.42, 0], 0.55),
];

const antenna = [
  tube('#b9bfc1', [0, 0, 0], [0, 5.5, 0], [0.06, 0.03]),
  bar('#b9bfc1', [-0.6, 4.6, -0.08], [0.6, 4.6, -0.08], 0.04),
  bar('#b9bfc1', [-0.4, 5, -0.08], [0.4, 5, -0.08], 0.04),
  tube('#ff3b30', [0, 5.5, 0], [0, 5.62, 0], 0.06, { glow: 'always', halo: 0.9, blink: 2 }),
];

export const roof: Scene = {
  view: { eye: [-4.2, 4.2, -6], target: [1.4, 1.5, 5], angle: 76 },
  // Placed for the lamp above the hut door, which ends up near x 3, z 4.5 once the hut stands at
  // [3.6, 0, 6].
  light: (clock) => outdoors(clock, { lamps: lampsAt({ tint: [1.2, 1, 0.7], reach: 2.6 }, [3.1, 2.6, 4.2]) }),
  // The posts run from x -14 to 16 in steps of 3, exactly the length of the rail. The worker's
  // walk begins and ends at z 8.4, behind the hut, whose far wall is at 7.5.
  build: () => ({
    skyline: many(36, (index) => {
      // Three rows of twelve: house 13 is the second of the second row, at z 74. The throws for
      // place and size start at 0, 100 and 150, so 36 houses don't overlap. Squaring the last
      // throw makes big values rare: 0.5 adds 6.5 rather than 13.
      const at: Point = [-70 + (index % 12) * 14 + dice(index) * 5, STREET, 48 + Math.floor(index / 12) * 26];
      return house(at, [8 + dice(index + 100) * 4, 16 + dice(index + 150) ** 2 * 26], dice);
    }),
    surfaces: [
      large(ground('#8c8b86', [-14, 0, -12], [30, 26])),
      ...many(6, (index) => joint([-8 + index * 4, 0, -12], [-8 + index * 4, 0, 14])),
    ],
    things: [
      thing([block('#a9aaa6', [0, 0, 0], [30, 0.5, 0.35])], [1, 0, 13.8]),
      thing([bar('#7f878c', [-15, 1.1, 0], [15, 1.1, 0], 0.05)], [1, 0, 13.8]),
      ...copies(
        [block('#7f878c', [0, 0.5, 0], [0.05, 0.58, 0.05])],
        ...many(11, (index): Point => [-14 + index * 3, 0, 13.8]),
      ),
      ...copies(
        [block('#24405e', [0, 0.25, 0], [6.4, 0.06, 1.5])],
        ...many(4, (row): Point => [-8, 0, 2 + row * 2.4]),
      ),
      thing(hut, [3.6, 0, 6]),
      ...copies(ventilation, [8.2, 0, 4.5], [10.6, 0, 4.5]),
      thing(antenna, [1, 0, 10]),
    ],
  }),
  acts: [
    flock,
    walk(
      { who: 'worker' },
      [3.6, 0, 8.4],
      [0.8, 0, 8.4],
      [-1.5, 0, 3],
      [-3.2, 0, 5],
      9,
      [0.8, 0, 8.4],
      [3.6, 0, 8.4],
    ),
  ],
};
