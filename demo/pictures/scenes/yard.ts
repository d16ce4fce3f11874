/*
 * Shows a container yard with a lane for forklifts and a far wider surrounding for cameras that
 * turn. Stacks are generated from a place, a height and a direction, and their colors come from
 * dice throws numbered by place and level. So adding a stack doesn't recolor the others. There is
 * no fixture; forklifts and people move through acts, and some of them share the way behind the
 * left stack. Lamp posts and the light they give are listed apart and have to agree.
 */
import { drive } from '../acts/drive';
import { walk } from '../acts/walk';
import { diceFor, pick } from '../dice';
import { many } from '../many';
import { container } from '../props/goods';
import { crane, weighbridge, weightBoard } from '../props/harbour';
import { fence, streetLamp, tree } from '../props/outdoors';
import { lorry } from '../props/vehicles';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, plate } from '../space/solids';
import { ground, large, stripe } from '../space/surfaces';
import { type Thing, thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

/**
 * `stack` derives its throw number from x, z and level: at x -3, z 16 the three levels use -14, 36
 * and 86. Moving a stack can therefore change its colors.
 */
const dice = diceFor('yard', 3);
const COLORS = ['#a5483d', '#3c6b8c', '#48755c', '#b4934b', '#6c7580', '#8a4a44'] as const;

/** The way around the stack on the left. */
const BEHIND_STACK: Point[] = [
  [-7.6, 0, 19],
  [-4, 0, 19],
];

/** So many containers on top of each other, turned along or across the picture. */
const stack = (x: number, z: number, high: number, direction: 'along' | 'across'): Thing[] =>
  many(high, (level) =>
    thing(
      container(pick(dice, x * 10 + z + level * 50, COLORS)),
      [x, level * 2.55, z],
      direction === 'along' ? 0 : Math.PI / 2,
    ),
  );

/** What only a camera sees that turns to the right: a lorry is being weighed. */
const scales = (): Thing[] => [
  streetLamp([8.6, 0, -25.5], 0),
  thing(weighbridge, [13, 0, -14]),
  thing(lorry('#c8473a', '#3c6b8c'), [13, 0.35, -14], Math.PI),
  thing(weightBoard('24680'), [15.8, 0, -22.4]),
  thing(
    [
      block('#c9ccc8', [0, 0, 0], [2.6, 2.6, 5]),
      block('#5b666d', [0, 2.6, 0], [3, 0.2, 5.4]),
      plate('#2b3943', [-1.31, 1.6, -0.6], [3, 1], 'left'),
      plate('#f3dfa9', [-1.32, 1.6, -0.6], [3, 1], 'left', { glow: 'night', opacity: 1 }),
      plate('#4d7391', [-1.31, 1.05, 1.8], [0.95, 2.1], 'left'),
    ],
    [18.4, 0, -26.5],
  ),
];

/** The ends of the yard on both sides. */
const outskirts = (): Thing[] => [
  thing(crane('#b8523f'), [96, 0, -16], 0, { hasShadow: false }),
  thing(crane('#3f6f97'), [92, 0, -66], 0, { hasShadow: false }),
  ...fence([48, 0, -90], [48, 0, -15], 18),
  ...many(9, (index) => stack(40, -20 - index * 7, 1 + ((index * 5) % 3), 'along')).flat(),
  thing(
    [block('#a9b0b3', [0, 0, 0], [16, 9, 70]), block('#41637a', [0, 9, 0], [16.6, 0.8, 70.6])],
    [-60, 0, 30],
  ),
  ...many(6, (index) => tree([-46, 0, -4 + index * 7], 1.1 + ((index * 7) % 5) * 0.15)),
];

export const yard: Scene = {
  view: { eye: [-5.5, 6, -11], target: [1.6, 1.2, 4], angle: 74 },
  // Each light hangs about a metre from its post, on the side to which the post is turned: the
  // post at z 11 turned by pi has its light at 10, the one at -25.5 without a turn at -24.4. Move
  // post and light together.
  light: (clock) =>
    outdoors(clock, {
      lamps: [
        ...lampsAt({ tint: [1.3, 1.1, 0.75], reach: 7 }, [-7, 5.6, 10], [13.6, 5.6, 5.5]),
        ...lampsAt({ tint: [1.6, 1.4, 1], reach: 4.5 }, [8.6, 5.6, -24.4]),
      ],
    }),
  // The yellow stripes at z 1.2 and 5.2 have the forklifts' lane at 3.2 midway between them. The
  // dark strip is centred on x 13, where the weighbridge and its lorry stand. The row at z 21
  // alternates between 3 and 4 containers, which gives it an uneven top edge. It leaves a passage
  // at z 19 behind the stacks at 16, used by the worker forwards and by the guard in reverse,
  // through a copy that leaves the shared list as it is.
  build: () => ({
    surfaces: [
      large(ground('#74766f', [-160, 0, -110], [330, 210])),
      ground('#64676a', [10.4, 0, -110], [5.2, 104]),
      stripe('#c9a944', [-6, 0, 1.2], [40, 0, 1.2], 0.14),
      stripe('#c9a944', [-6, 0, 5.2], [40, 0, 5.2], 0.14),
    ],
    things: [
      ...stack(-10.5, -1, 2, 'along'),
      ...stack(-10.5, 6, 2, 'along'),
      ...stack(-3, 16, 3, 'across'),
      ...stack(3.4, 16, 3, 'across'),
      ...stack(9.8, 16, 2, 'across'),
      ...many(5, (index) => stack(-3 + index * 6.5, 21, 3 + (index % 2), 'across')).flat(),
      ...stack(7, 8, 1, 'across'),
      ...many(3, (index) => stack(18 + index * 2.8, 9, 3 - (index % 2), 'along')).flat(),
      streetLamp([-7, 0, 11], Math.PI),
      streetLamp([13.6, 0, 6.6], Math.PI),
      ...scales(),
      ...outskirts(),
    ],
  }),
  acts: [
    drive({ vehicle: 'forklift', speed: 3 }, [34, 0, 3.2], [3, 0, 3.2], [-4, 0, -4], [-5.5, 0, -10]),
    walk({ who: 'worker' }, [7, 0, 10.4], [3, 0, 10.4], [1, 0, 5], 5, [-7.4, 0, 12], ...BEHIND_STACK),
    drive({ vehicle: 'forklift', speed: 3 }, [-7.6, 0, 45], [-6.5, 0, 8], [2, 0, 2.5], [27, 0, 3.2]),
    walk({ who: 'guard' }, ...BEHIND_STACK.toReversed(), [-5.5, 0, 3], [-3, 0, -7.5]),
  ],
};
