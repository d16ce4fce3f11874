/*
 * Sets up a loading dock: a long wall with seven bays, a parked trailer and a yard in front. One
 * bay is in use; its shutter is the fixture, while the others are part of the scenery and stay
 * shut. Workers walk between that bay and the back of the trailer, and a forklift and a van cross
 * the yard.
 */
import { later, together, withDoor } from '../acts/Act';
import { drive } from '../acts/drive';
import { walk } from '../acts/walk';
import { many } from '../many';
import { load } from '../props/goods';
import { trailer } from '../props/vehicles';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { plate, tube } from '../space/solids';
import { course, ground, large, stripe, wall } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

const WALL = 7;
/**
 * The x of the middle of each bay: -3, 2, 7 and so on up to 27.
 */
const BAYS = many(7, (index) => -3 + index * 5);
/**
 * An x and not an index. It must be one of the values in BAYS, or the filter in `build` would not
 * leave out the shutter that the fixture draws.
 */
const USED_BAY = 2;
/**
 * Slats vanish from the lowest up: at 0.5 the limit is 3.5, so slats 4, 5 and 6 are left.
 */
const SLATS = 7;
/**
 * The trailer ends at z 1.8 + 4.5 = 6.3, so people at 6.6 pass between it and the wall at 7, and
 * at x 15 it hides them from the camera.
 */
const BEHIND_TRAILER: Point = [15, 0, 6.6];

/** The shutter of a bay, which rolls up from below. */
const shutter = (x: number, open: number): Thing =>
  thing(
    many(SLATS, (slat) => slat)
      .filter((slat) => slat >= open * SLATS)
      .map((slat) => plate('#a3a8ab', [0, 1.2 + slat * 0.46, 0], [2.7, 0.43], 'back')),
    [x, 0, WALL - 0.04],
    0,
    { hasShadow: false },
  );

export const dock: Scene = {
  view: { eye: [-6.5, 5.2, -9], target: [1.5, 0.6, 3], angle: 72 },
  // The return type `Point` keeps the coordinates a tuple; without it they would be inferred as
  // `number[]`.
  light: (clock) =>
    outdoors(clock, {
      lamps: lampsAt({ tint: [1.1, 1, 0.8], reach: 3.5 }, ...BAYS.map((x): Point => [x, 4.8, WALL - 1])),
    }),
  // The lit opening of the used bay must follow the dark frames, since it is painted into the
  // middle of one.
  build: () => ({
    surfaces: [
      large(ground('#5d6063', [-40, 0, -15], [100, 23])),
      large(wall('#7b848a', [-40, 0, WALL], [100, 6.6])),
      large(wall('#335163', [-40, 6.5, WALL - 0.1], [100, 0.9])),
      ...many(5, (index) => course([-40, 1.1 * (index + 1), WALL], 100)),
      ...BAYS.flatMap((x) => [
        stripe('#c0c0ba', [x + 2.5, 0, WALL - 1], [x + 2.5, 0, -12], 0.12),
        wall('#2d3033', [x - 1.7, 0.9, WALL], [3.4, 3.5]),
      ]),
      wall('#e0cb9a', [USED_BAY - 1.35, 0.98, WALL], [2.7, 3.2], { glow: 'always' }),
    ],
    things: [
      thing(load(), [-5, 0, 3.5]),
      thing(trailer('#c9cdd0', 9), [12, 0, 1.8]),
      ...BAYS.filter((x) => x !== USED_BAY).map((x) => shutter(x, 0)),
      ...copies(
        [tube('#c9a227', [0, 0, 0], [0, 1.1, 0], 0.09)],
        ...BAYS.flatMap((x): Point[] => [-1.9, 1.9].map((aside) => [x + aside, 0, WALL - 0.6])),
      ),
    ],
  }),
  // At 1 the filter would leave no slats, so no thing is made.
  fixture: (open) => (open < 1 ? [shutter(USED_BAY, open)] : []),
  acts: [
    walk({ who: 'worker' }, [-9.5, 0, 2], [-2, 0, 2.5], [9.6, 0, 6.6], BEHIND_TRAILER),
    withDoor(
      1,
      24,
      together(
        walk({ who: 'worker' }, BEHIND_TRAILER, [9.6, 0, 6.6], [2.6, 0, 5.4], 9, [-9.5, 0, 3]),
        later(3, walk({ who: 'worker' }, [-4, 0, -12], [1.4, 0, 4.4], 5, [9.6, 0, 6.6], BEHIND_TRAILER)),
      ),
    ),
    drive({ vehicle: 'forklift', speed: 2.6 }, [10, 0, -12], [4, 0, 1], [-3, 0, 2.5], [-11.5, 0, 1]),
    drive({ vehicle: 'van', speed: 4 }, [10, 0, -16], [4, 0, -3], 8, [-4, 0, 1], [-13.5, 0, 2]),
  ],
};
