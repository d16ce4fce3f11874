/*
 * Shows a strip of land along a fence, with a hall on the left, and a road and trees beyond the
 * fence. The scene has no fixture: all that moves comes from the acts, whose routes are laid over
 * the fixed ground. The guard and the van use the path around x 0, the car the middle of the road
 * at x 15, and the fox crosses from one side of the fence to the other.
 */
import { drive } from '../acts/drive';
import { fox } from '../acts/fox';
import { walk } from '../acts/walk';
import { many } from '../many';
import { fence, streetLamp, tree } from '../props/outdoors';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, plate } from '../space/solids';
import { ground, large } from '../space/surfaces';
import { thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Shared by the view and the lamp, so that the infrared light comes from the camera itself. Keep
 * both on this one constant.
 */
const EYE: Point = [-2.6, 4.6, -5];

/**
 * Plates are placed by their middle, blocks by their foot: a plate 5.2 high at y 2.6 covers the
 * wall from the floor up. At x 3.51 it stands 0.01 off the wall.
 */
const hall = [
  block('#a9b0b3', [0, 0, 0], [7, 5.2, 30]),
  ...many(7, (index) => plate('#8f979b', [3.51, 2.6, -12 + index * 4], [0.06, 5.2], 'right')),
  block('#41637a', [0, 5.2, 0], [7.3, 0.5, 30.3]),
];

export const perimeter: Scene = {
  view: { eye: EYE, target: [1, 0.6, 6], angle: 72 },
  light: (clock) =>
    outdoors(clock, { hasInfrared: true, lamps: lampsAt({ tint: [2.1, 2.1, 2.1], reach: 13 }, EYE) }),
  // The strips of ground lie at the same height as the meadow, so they must come after it. Trees
  // take x 29, 21 and 25 in turn, and their size goes through five steps from 1.1 to 1.7, which
  // hides the even spacing of 4 metres.
  build: () => ({
    surfaces: [
      large(ground('#71835a', [-90, 0, -100], [200, 260])),
      large(ground('#9b958a', [-1.6, 0, -100], [3, 260])),
      large(ground('#8e9396', [-12, 0, -20], [8, 60])),
      large(ground('#62676b', [12, 0, -100], [6, 260])),
    ],
    things: [
      thing(hall, [-8, 0, 20]),
      ...fence([4.2, 0, -39], [4.2, 0, 60], 36),
      streetLamp([3.2, 0, 14], -Math.PI / 2),
      streetLamp([3.2, 0, 34], -Math.PI / 2),
      ...many(36, (index) =>
        tree([21 + ((index + 2) % 3) * 4, 0, index * 4 - 38], 1.1 + ((index * 7) % 5) * 0.15),
      ),
    ],
  }),
  acts: [
    fox([16, 0, 7], [1.5, 0, 5], 2.5, [0.3, 0, 8], 1.5, [-2.5, 0, 36], [-8, 0, 37]),
    walk({ who: 'guard', speed: 1.6 }, [0, 0, 40], [0, 0, 6], [-0.3, 0, -5]),
    drive({ vehicle: 'car', speed: 9 }, [15, 0, -10], [15, 0, 90]),
    drive({ vehicle: 'van', speed: 5 }, [0, 0, 70], [-0.1, 0, -10]),
  ],
};
