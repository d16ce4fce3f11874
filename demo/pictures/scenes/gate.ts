/*
 * Sets up a gate on a road, with a guard's hut, a fence and a barrier, watched by a camera that
 * can switch to infrared. The barrier is the fixture, and the acts with a car and a van are
 * wrapped in `withDoor`. Both vehicles have a point on their path shortly before the bar at z 4,
 * from opposite sides.
 */
import { withDoor } from '../acts/Act';
import { drive } from '../acts/drive';
import { walk } from '../acts/walk';
import { many } from '../many';
import { fence, tree } from '../props/outdoors';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, plate, tube } from '../space/solids';
import { ground, large, stripe } from '../space/surfaces';
import { type Thing, thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Both the place of the camera and that of its lamp, so the light comes from where the picture is
 * taken.
 */
const EYE: Point = [-5, 4.4, -9];

/** The striped bar across the road, which turns up around its post. */
function barrier(open: number): Thing {
  // Fully open is 1.45, about 83 degrees, so the bar stops just short of upright.
  const angle = open * 1.45;
  // A point on the bar, counted from its pivot at height 1. Shut, 7 metres gives [7, 1, 0]; open,
  // about [0.84, 7.95, 0].
  const along = (metres: number): Point => [metres * Math.cos(angle), 1 + metres * Math.sin(angle), 0];
  return thing(
    many(7, (piece) => tube(piece % 2 ? '#c23b2e' : '#e9e9e6', along(piece), along(piece + 1), 0.07)),
    [0.2, 0, 4],
  );
}

export const gate: Scene = {
  view: { eye: EYE, target: [1.8, 0.9, 4], angle: 70 },
  // Infrared needs a darkness above 0.85. In the evening that is from 20:20, when it is about
  // 0.89; at 20:00 it is 0.67, and the lamp shines in colour at two thirds of its strength.
  light: (clock) =>
    outdoors(clock, { hasInfrared: true, lamps: lampsAt({ tint: [2.4, 2.4, 2.4], reach: 13 }, EYE) }),
  // The road and the lay-by cover the grass, and the dashes at x 3.8, the middle of the 7.6 wide
  // road, cover the road, so this order must stay.
  build: () => ({
    surfaces: [
      large(ground('#6c7a55', [-100, 0, -15], [200, 130])),
      large(ground('#5b6064', [0, 0, -15], [7.6, 130])),
      large(ground('#666b6e', [-12, 0, -15], [12, 20])),
      ...many(14, (index) => stripe('#d0d0ca', [3.8, 0, -12 + index * 5], [3.8, 0, -9.5 + index * 5], 0.14)),
    ],
    things: [
      thing(
        [
          block('#b9bcb8', [0, 0, 0], [2.3, 2.5, 2.2]),
          block('#8b9194', [0, 2.5, 0], [2.8, 0.2, 2.7]),
          plate('#25313a', [0, 1.55, -1.11], [1.7, 0.95], 'back'),
          plate('#25313a', [1.16, 1.55, 0], [1.5, 0.95], 'right'),
        ],
        [-2.2, 0, 4.6],
      ),
      thing([block('#d9d9d4', [0, 0, 0], [0.35, 1.15, 0.35])], [0, 0, 4]),
      ...fence([-30, 0, 6.5], [-3.4, 0, 6.5], 10),
      ...fence([8, 0, 6.5], [40, 0, 6.5], 12),
      ...many(10, (index) => tree([-46 + index * 5, 0, 32 + (index % 5) * 4], 1.1 + (index % 3) * 0.2)),
      ...many(14, (index) => tree([16 + index * 5, 0, 32 + (index % 4) * 5], 1.1 + (index % 3) * 0.2)),
    ],
  }),
  fixture: (open) => [barrier(open)],
  acts: [
    withDoor(8.6, 15.7, drive({ vehicle: 'car', speed: 5 }, [5.8, 0, 50], [5.8, 0, 7.5], 3, [5.8, 0, -16])),
    withDoor(3.5, 12, drive({ vehicle: 'van', speed: 5 }, [1.9, 0, -18], [1.9, 0, 0.5], 3, [1.9, 0, 60])),
    walk(
      { who: 'guard' },
      [-2.2, 0, 6.1],
      [-4, 0, 6.1],
      [-4, 0, 2.6],
      [1, 0, 0.5],
      4,
      [-2, 0, 1.2],
      [-8.5, 0, 0],
    ),
  ],
};
