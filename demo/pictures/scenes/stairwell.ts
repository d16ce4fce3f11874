/*
 * Shows a flight of stairs that leads to a landing with an office door. Nearly all positions
 * derive from a few measures, so that steps, rails, posts, walls and the people's route stay in
 * line when one of them changes. One list of points serves the way up, the way down and the guard,
 * who uses only its first three. The office wall is a single object shared by the surfaces, the
 * door leaf and the walks through the door.
 */
import { walk } from '../acts/walk';
import { many } from '../many';
import { lampsAt } from '../space/light';
import { type Point, plus } from '../space/points';
import { bar, block, plate } from '../space/solids';
import { ground, large, sideWall, wall } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

/**
 * With 11 steps of 0.165 the landing is 1.815 high; the flight runs from z 0.9 to 4.09, and the
 * back wall stands at 5.79.
 */
const STEPS = 11;
const RISE = 0.165;
const TREAD = 0.29;
const LANDING = STEPS * RISE;
const FOOT = 0.9;
const TOP = FOOT + STEPS * TREAD;
const BACK = TOP + 1.7;
const RAIL = '#3a6f9a';
/**
 * Spans x 1 to 2 at landing height, the same opening that the door leaf covers. Pass this very
 * constant wherever a doorway is needed, not a second wall like it.
 */
const OFFICE = wall('#e3d9bd', [1, LANDING, BACK], [1, 2.1], { glow: 'always' });

/**
 * Two parallel bars, above the feet of whoever walks there. Both ends are lifted alike, so the
 * rail takes on the slope between `from` and `to`.
 */
const rail = (from: Point, to: Point): Thing[] =>
  [0.5, 0.95].map((height) => thing([bar(RAIL, plus(from, [0, height, 0]), plus(to, [0, height, 0]), 0.05)]));

/**
 * Each step is a solid block from the floor up, so no gap shows beneath it. The last one is 11
 * times RISE high, level with the landing. The yellow strip lies on top, flush with the edge
 * towards low z, where people begin to climb.
 */
const step = (index: number): Thing =>
  thing(
    [
      block('#9fa3a2', [0, 0, 0], [1.7, (index + 1) * RISE, TREAD]),
      block('#d2ae3c', [0, (index + 1) * RISE, 0.03 - TREAD / 2], [1.7, 0.005, 0.06]),
    ],
    [-1.65, 0, FOOT + (index + 0.5) * TREAD],
    0,
    { hasShadow: false },
  );

/** From the ground floor up to the landing, and on to its door. */
const UP: Point[] = [
  [-1.6, 0, -4],
  [-1.6, 0, FOOT - 0.1],
  [-1.6, LANDING, TOP],
  [-1.4, LANDING, TOP + 0.7],
  [1.2, LANDING, TOP + 0.8],
  [1.5, LANDING, BACK],
  [1.5, LANDING, BACK + 2.7],
];

export const stairwell: Scene = {
  view: { eye: [2, 4.5, -2.4], target: [-0.15, 1.25, 2.9], angle: 76 },
  light: (clock) =>
    indoors({
      ambient: [0.92, 0.92, 0.88],
      lamps: lampsAt({ tint: [0.4, 0.39, 0.35], reach: 2.5 }, [0, 4.6, 2]),
      haze: { color: [120, 122, 118], reach: 60 },
      clock,
    }),
  // The posts on the stairs use one factor for both height and depth, 0.5, 2.5 and so on up to
  // 10.5 steps, so their feet lie on the slope of the rail. Windows, frame and sign stand 0.01 or
  // 0.02 before the back wall.
  build: () => ({
    surfaces: [
      large(ground('#7d8387', [-2.5, 0, -5], [5.1, 12])),
      large(sideWall('#c9cbc3', [-2.5, 0, -5], [BACK + 5, 6])),
      large(sideWall('#c9cbc3', [2.6, 0, -5], [BACK + 5, 6])),
      large(wall('#d3d4cc', [-2.5, 0, BACK], [5.1, 6])),
      wall('#e4e5e0', [-1.96, LANDING + 0.94, BACK - 0.01], [1.72, 1.52]),
      wall('#b7cfdd', [-1.9, LANDING + 1, BACK - 0.02], [0.77, 1.4], { glow: 'day' }),
      wall('#b7cfdd', [-1.07, LANDING + 1, BACK - 0.02], [0.77, 1.4], { glow: 'day' }),
      OFFICE,
      wall('#2aa65a', [1.15, LANDING + 2.2, BACK - 0.02], [0.7, 0.22], { glow: 'always' }),
      sideWall('#3d7a62', [-2.49, 0.9, -5], [5.7, 0.12]),
    ],
    things: [
      ...many(STEPS, step),
      thing([block('#a4a8a6', [0, 0, 0], [5.1, LANDING, BACK - TOP])], [0.05, 0, (TOP + BACK) / 2]),
      ...rail([-0.75, 0, FOOT], [-0.75, LANDING, TOP]),
      ...rail([-0.75, LANDING, TOP + 0.05], [2.55, LANDING, TOP + 0.05]),
      ...copies(
        [block(RAIL, [0, 0, 0], [0.035, 0.93, 0.035])],
        ...many(6, (index): Point => [-0.75, (index * 2 + 0.5) * RISE, FOOT + (index * 2 + 0.5) * TREAD]),
        ...many(3, (index): Point => [0.05 + index * 0.8, LANDING, TOP + 0.05]),
      ),
      thing([block('#b3372b', [0, 0.5, 0], [0.16, 0.5, 0.16], { top: [0.6, 0.6] })], [2.45, 0, TOP - 0.2]),
    ],
  }),
  // The leaf is 1 wide and centred on 0.5, so its origin is at the edge and it turns as on a hinge
  // at x 1. Fully open means 1.5 radians, a little less than a right angle.
  fixture: (open) => [
    thing(
      [
        block('#4d7391', [0.5, 0, 0], [1, 2.1, 0.04]),
        plate('#cfe0ea', [0.72, 1.5, -0.03], [0.16, 0.7], 'back'),
      ],
      [1, LANDING, BACK - 0.03],
      -open * 1.5,
      { hasShadow: false, doorway: OFFICE },
    ),
  ],
  acts: [
    walk({ who: 'visitor', speed: 1.1, doorway: OFFICE }, ...UP),
    walk({ who: 'visitor', speed: 1.15, doorway: OFFICE }, ...UP.toReversed()),
    walk({ who: 'guard', speed: 1.1 }, ...UP.slice(0, 3), 5, ...UP.slice(0, 3).toReversed()),
  ],
};
