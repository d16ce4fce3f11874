/*
 * Shows a workshop in which a robot welds behind a fence while people pass. The robot's whole pose
 * is worked out from one state between 0 and 1, with no memory of earlier pictures. It starts and
 * ends a run in the same resting pose, so runs can follow each other without a jump. The same
 * machine act is used alone and together with a worker's walk. Everything else is fixed and comes
 * from `build`.
 */
import { machine, together } from '../acts/Act';
import { walk } from '../acts/walk';
import { many } from '../many';
import { ceilingLamp, table } from '../props/indoors';
import { fence } from '../props/outdoors';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, plate, tube } from '../space/solids';
import { ground, large, sideWall, stripe, wall } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

const ORANGE = '#d9712c';
const YELLOW = '#dcb63a';

/**
 * Angles of the robot around its upright axis, in radians. At an angle of pi the arm points
 * towards low z, where its table stands.
 */
const REST = 2.2;
const WORK = Math.PI + 0.3;

/** Seconds that the robot takes for a piece of work. */
const RUN = 30;

/** The robot turns to its work, welds in short bursts, and turns back. */
function robot(state: number): Thing {
  const seconds = state * RUN;
  // How far the robot has turned to its work: 0 at rest, 1 at work. It rises during the first 3
  // seconds and falls during the last 3; at 1.5 and at 28.5 seconds it is 0.5.
  const way = Math.max(0, Math.min(1, seconds / 3, (RUN - seconds) / 3));
  // In each 5 seconds the arm is lifted for 1.5 and lowered for 3.5: at second 11 it is up, at 12
  // down. Comparing with exactly 1 works because the clamp returns that very number, and it keeps
  // the arm up while turning.
  const isDown = way === 1 && seconds % 5 > 1.5;
  // Flickers about seven times a second and is lit for more than half of the time. Being a sine of
  // the time and not a random number, it gives the same result for the same state.
  const isWelding = isDown && Math.sin(seconds * 47) > -0.4;
  // Drives elbow and hand together: 0 folded at rest, 0.8 hovering over the work, 1 touching down.
  const reach = isDown ? 1 : 0.8 * way;
  const elbow: Point = [0, 2.05 - reach * 0.35, 0.25 + reach * 0.45];
  const hand: Point = [0, 1.9 - reach * 0.85, 1.25 + reach * 0.35];
  // With `reach` at 1 the hand is at y 1.05 and the tip at 0.75, the height of the table's base;
  // hovering, the tip is at 0.92, above the workpiece that ends at 0.87.
  const tip: Point = [0, hand[1] - 0.3, hand[2] + 0.04];
  // The slow sway of 0.3 is inside the product with `way`, so it fades out with the turn and the
  // angle is exactly REST at both ends of a run.
  return thing(
    [
      tube('#3b4147', [0, 0, 0], [0, 0.45, 0], [0.42, 0.36]),
      tube(ORANGE, [0, 0.45, 0], [0, 0.85, 0], 0.3),
      tube(ORANGE, [0, 0.85, 0], elbow, [0.19, 0.15]),
      tube(ORANGE, elbow, hand, [0.16, 0.1]),
      tube('#2a2e33', hand, tip, [0.07, 0.03]),
      ...(isWelding ? [block('#dff1ff', tip, [0.05, 0.05, 0.05], { glow: 'always', halo: 1.8 })] : []),
    ],
    [1.6, 0, 4.6],
    REST + way * (WORK - REST + Math.sin(seconds * 0.7) * 0.3),
  );
}

/**
 * Must last RUN seconds, as `robot` turns its state back into seconds with the same constant.
 */
const run = machine(RUN);

const drawers = [
  block('#a5483d', [0, 0, 0], [0.55, 0.95, 0.6]),
  ...many(3, (index) => plate('#d9dcdc', [-0.28, 0.2 + index * 0.25, 0], [0.4, 0.03], 'left')),
];

/**
 * Stands 1.7 wide around its origin, so the plates at x 0.86 are 0.01 off the side that faces the
 * room.
 */
const lathe = [
  block('#d5d9d8', [0, 0, 0], [1.7, 1.9, 2.4]),
  plate('#27343d', [0.86, 1.25, 0.2], [1.2, 0.8], 'right'),
  plate('#57b6f2', [0.86, 1.35, -0.85], [0.4, 0.3], 'right', { glow: 'always' }),
  tube('#4fd67c', [0, 1.9, -0.9], [0, 2.2, -0.9], 0.06, { glow: 'always', halo: 0.5 }),
];

export const workshop: Scene = {
  view: { eye: [-3.4, 3.3, -1.8], target: [0.9, 0.95, 4], angle: 80 },
  light: (clock) =>
    indoors({
      ambient: [0.86, 0.87, 0.87],
      lamps: lampsAt({ tint: [0.34, 0.34, 0.32], reach: 3.5 }, [0, 4.8, 1], [0, 4.8, 7]),
      haze: { color: [110, 116, 119], reach: 60 },
      clock,
    }),
  // The stripes enclose the robot at [1.6, 0, 4.6]. Those along x are 0.06 longer at each end,
  // half a stripe's width, which closes the corners. The fence follows only the far and the right
  // side, which leaves the view from the camera free. Every third tool on the wall is red.
  build: () => ({
    surfaces: [
      large(ground('#7b8580', [-7, 0, -7], [15, 17])),
      large(wall('#c2c6c3', [-7, 0, 9], [15, 5.2])),
      large(sideWall('#c2c6c3', [7.5, 0, -7], [17, 5.2])),
      large(sideWall('#c2c6c3', [-6.5, 0, -7], [17, 5.2])),
      large(ground('#a9afaf', [-7, 5.2, -7], [15, 17])),
      ...many(4, (index) => wall('#b7cfdd', [-5.5 + index * 3, 3, 8.99], [2.4, 1.3], { glow: 'day' })),
      stripe(YELLOW, [-0.86, 0, 2.4], [4.66, 0, 2.4], 0.12),
      stripe(YELLOW, [-0.86, 0, 7.4], [4.66, 0, 7.4], 0.12),
      stripe(YELLOW, [-0.8, 0, 2.4], [-0.8, 0, 7.4], 0.12),
      stripe(YELLOW, [4.6, 0, 2.4], [4.6, 0, 7.4], 0.12),
      ...many(4, (index) => ceilingLamp([index % 2 ? 2.5 : -2, 5.19, index < 2 ? 0 : 5], [0.4, 2.4])),
      sideWall('#51616b', [7.49, 1.1, 0.5], [3.6, 1.4]),
      ...many(12, (index) =>
        sideWall(
          index % 3 ? '#c5cbce' : '#b3372b',
          [7.48, 1.35 + (index % 2) * 0.6, 0.7 + index * 0.28],
          [0.08, 0.34],
        ),
      ),
    ],
    things: [
      thing(
        [block('#59636a', [0, 0, 0], [1.5, 0.75, 1]), block('#aeb6ba', [0, 0.75, 0], [1.3, 0.12, 0.5])],
        [1.4, 0, 3.1],
      ),
      ...fence([-0.8, 0, 7.4], [4.6, 0, 7.4], 3, '#c9a227'),
      ...fence([4.6, 0, 2.4], [4.6, 0, 7.4], 3, '#c9a227'),
      thing(table('#a98f6c', [0.9, 0.92, 3.6]), [6.8, 0, 2.3]),
      thing([block('#3b6f8f', [0, 0.92, 0], [0.4, 0.3, 0.35])], [6.7, 0, 1.3]),
      thing(lathe, [-5, 0, 5.8]),
      ...copies(drawers, [6.9, 0, 5], [6.9, 0, 5.62], [6.9, 0, 6.24]),
    ],
  }),
  // Hands the state over as it is; the robot is rebuilt for each one.
  fixture: (state) => [robot(state)],
  acts: [
    run,
    walk({ who: 'worker' }, [-4, 0, -2], [-3.2, 0, 3], [-3.6, 0, 5.8], 10, [-2, 0, 2], [-1, 0, -3.5]),
    together(
      run,
      walk({ who: 'worker' }, [6, 0, -6], [5.7, 0, 2.2], [5.9, 0, 2.3], 14, [5.4, 0, 0], [5, 0, -6]),
    ),
  ],
};
