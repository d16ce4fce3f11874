/*
 * Sets up the front of a building with a glass sliding door, a canopy, windows and shrubs, seen
 * from the path outside. The door is a fixture in front of a lit piece of wall that stands for the
 * hall. People walk to or from z 7, behind the front at z 4, and give that same piece as their
 * doorway.
 */
import { walk } from '../acts/walk';
import { many } from '../many';
import { shrub } from '../props/outdoors';
import { lampsAt } from '../space/light';
import { block, plate, tube } from '../space/solids';
import { course, ground, joint, large, wall, windowAt } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

/**
 * The z of the front. Most of what hangs on it or stands before it is placed relative to this, but
 * the paths of the walks hold plain numbers and have to be moved by hand.
 */
const WALL = 4;
const FRAME = '#30363b';
/**
 * Spans x -1 to 1, so walks have to cross the front within that range. The two halves of the door
 * meet at x 0 and cover it when shut.
 */
const HALL = wall('#f0dfb4', [-1, 0, WALL], [2, 2.4], { glow: 'always' });

/** The two halves of the glass door, which slide apart. */
const slidingDoor = (open: number): Thing[] =>
  [-1, 1].map((side) =>
    thing(
      [
        plate('#6d8794', [0, 1.2, 0], [0.98, 2.4], 'back'),
        plate('#8fa6b1', [0.1 * side, 1.5, -0.01], [0.5, 1.5], 'back'),
        block(FRAME, [side * 0.47, 0, -0.04], [0.05, 2.4, 0.03]),
        block('#c6cacc', [-side * 0.4, 0.85, -0.04], [0.04, 0.7, 0.03]),
      ],
      [side * (0.5 + open * 0.92), 0, WALL - 0.06],
      0,
      { hasShadow: false },
    ),
  );

/**
 * The fixture is `slidingDoor` itself, called with 0 to 1. Shut, the halves are centred at -0.5
 * and 0.5; open, at -1.42 and 1.42, in front of the fixed panes, which are centred there too.
 */
export const entrance: Scene = {
  view: { eye: [-3.4, 3.5, -3.6], target: [0.35, 0.95, 3], angle: 80 },
  // The strong lamp hangs at 2.7, just below the canopy, whose underside is at 2.85. The weaker
  // ones are close to the wall on both sides.
  light: (clock) =>
    outdoors(clock, {
      lamps: [
        ...lampsAt({ tint: [1.4, 1.15, 0.8], reach: 2.4 }, [0, 2.7, WALL - 1]),
        ...lampsAt({ tint: [0.9, 0.75, 0.5], reach: 1.2 }, [4.4, 2.2, WALL - 0.4], [-4.4, 2.2, WALL - 0.4]),
      ],
    }),
  // The order builds up the front: bricks, then their courses, then the dark frame, and in it the
  // hall and the panes. Window frames start 0.08 outside the glass, so they must come before it,
  // and the bar in the middle after it. The shrubs get their size from the fraction of x squared,
  // which varies it without dice: 2.7 gives 7.29 and so 0.8 + 0.29 * 0.2 = 0.858, the same as
  // -2.7.
  build: () => ({
    surfaces: [
      large(ground('#6f8055', [-40, 0, -20], [90, 25])),
      large(ground('#a09c94', [-1.6, 0, -20], [3.2, 25])),
      large(ground('#a09c94', [-20, 0, 1], [60, 1.6])),
      ...many(16, (index) => joint([-1.6, 0, -8 + index * 0.8], [1.6, 0, -8 + index * 0.8])),
      large(wall('#9a6450', [-40, 0, WALL], [90, 4.4])),
      ...many(16, (index) => course([-20, 0.25 + index * 0.25, WALL], 60)),
      large(wall('#484f54', [-40, 4.2, WALL - 0.2], [90, 0.8])),
      wall(FRAME, [-1.9, 0, WALL], [3.8, 2.65]),
      HALL,
      wall('#c9b78d', [-1, 0, WALL], [2, 0.5], { glow: 'always' }),
      wall('#7f96a2', [-1.82, 0.08, WALL], [0.74, 2.3]),
      wall('#7f96a2', [1.08, 0.08, WALL], [0.74, 2.3]),
      ...[-5.2, 3.2, 6.2, 9.2].flatMap((x) => [
        wall(FRAME, [x - 0.08, 1, WALL], [2.16, 1.66]),
        ...windowAt([x, 1.08, WALL], [2, 1.5], x < 7),
        wall(FRAME, [x + 0.96, 1.08, WALL], [0.08, 1.5]),
      ]),
      ground('#3c4146', [-1, 0, WALL - 1.3], [2, 1.1]),
    ],
    things: [
      thing([block('#5a6369', [0, 2.85, 0], [4.2, 0.16, 2.2])], [0, 0, WALL - 1.1]),
      ...copies([tube('#5a6369', [0, 0, 0], [0, 2.85, 0], 0.05)], [-1.95, 0, WALL - 2], [1.95, 0, WALL - 2]),
      thing(
        [
          plate('#dfe3e4', [0, 1.35, 0], [0.16, 0.26], 'back'),
          plate('#57b6f2', [0, 1.41, -0.01], [0.1, 0.06], 'back', { glow: 'always' }),
        ],
        [2.2, 0, WALL - 0.03],
      ),
      ...[-5.1, -3.9, -2.7, 2.7, 3.9, 5.1, 6.3, 7.5].map((x) =>
        shrub([x, 0, WALL - 0.75], 0.8 + (x ** 2 % 1) * 0.2),
      ),
      thing(
        [tube('#565d62', [0, 0, 0], [0, 0.75, 0], 0.22), tube('#33383c', [0, 0.75, 0], [0, 0.8, 0], 0.24)],
        [2.6, 0, 0.5],
      ),
    ],
  }),
  fixture: slidingDoor,
  acts: [
    walk({ who: 'visitor', doorway: HALL }, [0.3, 0, -7], [0.2, 0, 1], [0, 0, 7]),
    walk({ who: 'visitor', doorway: HALL }, [0, 0, 7], [0, 0, 2], [5, 0, 1.7], [13.5, 0, 1.7]),
    walk(
      { who: 'worker', carries: true, doorway: HALL },
      [13.5, 0, 1.8],
      [2.4, 0, 1.8],
      [1.9, 0, 2.2],
      5,
      [0, 0, 2.8],
      [0, 0, 7],
    ),
  ],
};
