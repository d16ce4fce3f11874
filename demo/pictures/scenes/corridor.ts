/*
 * Sets up a long corridor with doors on both sides, seen from under the ceiling near one end. The
 * doors are all made by `leaf`: those that stay shut belong to the scenery, while the one at z 8.5
 * on the left is the fixture, so that it can open. People walk the length of the corridor or pass
 * through that door, in front of the lit room.
 */
import { later, together } from '../acts/Act';
import { walk } from '../acts/walk';
import { many } from '../many';
import { ceilingLamp } from '../props/indoors';
import { lampsAt } from '../space/light';
import { block, plate, type Solid } from '../space/solids';
import { ground, large, sideWall, wall } from '../space/surfaces';
import { thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Half the width: the walls stand at x -1.4 and 1.4, and the floor is 2 * 1.4 = 2.8 wide.
 */
const WALL = 1.4;
const HEIGHT = 2.8;
/**
 * Counted from z -3, where the floor and walls start, so it has to stay equal to END + 3.
 */
const LENGTH = 29;
const END = 26;

/** The room behind the door that people use. */
const ROOM = sideWall('#e3d9bd', [-WALL, 0, 8.5], [1, 2.1], { glow: 'always' });

/** A door in the left (-1) or the right (1) wall, with its hinge at the origin. */
const leaf = (side: 1 | -1): Solid[] => [
  block('#4d7391', [0, 0, 0.5], [0.05, 2.1, 1]),
  plate('#cfe0ea', [-side * 0.03, 1.5, 0.72], [0.16, 0.7], side < 0 ? 'right' : 'left'),
  block('#c8cbcc', [-side * 0.05, 1, 0.9], [0.05, 0.03, 0.12]),
];

export const corridor: Scene = {
  view: { eye: [0.75, 2.6, -0.6], target: [-0.1, 1, 7], angle: 82 },
  // Without a clock the darkness stays 0 at any hour. The lights at z 2 to 17 follow the 5 metre
  // spacing of the lamps painted on the ceiling, which is written separately below.
  light: () =>
    indoors({
      ambient: [0.92, 0.93, 0.92],
      lamps: lampsAt(
        { tint: [0.42, 0.42, 0.4], reach: 1.8 },
        [0, 2.6, 2],
        [0, 2.6, 7],
        [0, 2.6, 12],
        [0, 2.6, 17],
      ),
      haze: { color: [120, 124, 122], reach: 50 },
    }),
  // What lies on a wall or the ceiling is 0.01 to 0.03 inside the corridor and comes after it in
  // the list. The left doors skip z 8.5, as a shut leaf there would stay in front of the moving
  // one.
  build: () => ({
    surfaces: [
      large(ground('#8a8f8b', [-WALL, 0, -3], [2 * WALL, LENGTH])),
      large(ground('#c9ccc8', [-WALL, HEIGHT, -3], [2 * WALL, LENGTH])),
      large(sideWall('#cfcfc6', [-WALL, 0, -3], [LENGTH, HEIGHT])),
      large(sideWall('#c6c8c2', [WALL, 0, -3], [LENGTH, HEIGHT])),
      large(wall('#a9aca7', [-WALL, 0, END], [2 * WALL, HEIGHT])),
      sideWall('#54595c', [-WALL + 0.01, 0, -3], [LENGTH, 0.12]),
      sideWall('#54595c', [WALL - 0.01, 0, -3], [LENGTH, 0.12]),
      wall('#5c7f93', [-0.9, 0, END - 0.02], [1.8, 2.2]),
      wall('#2aa65a', [-0.35, 2.3, END - 0.03], [0.7, 0.26], { glow: 'always' }),
      ROOM,
      ...many(5, (index) => ceilingLamp([0, HEIGHT - 0.01, 2 + index * 5], [0.6, 1.5])),
    ],
    things: [
      ...[4, 13, 17.5, 22].map((z) => thing(leaf(-1), [-WALL, 0, z], 0, { hasShadow: false })),
      ...[4, 8.5, 13, 17.5, 22].map((z) => thing(leaf(1), [WALL, 0, z], 0, { hasShadow: false })),
    ],
  }),
  // Fully open, the leaf has turned by 1.5, a little less than a right angle, into the room, and
  // its hinge has moved from x -1.4 to -1.5.
  fixture: (open) => [
    thing(leaf(-1), [-WALL - open * 0.1, 0, 8.5], -open * 1.5, { hasShadow: false, doorway: ROOM }),
  ],
  acts: [
    walk({ who: 'visitor', speed: 1.4 }, [0.3, 0, 25], [0.4, 0, 8], [-0.5, 0, -2]),
    walk({ who: 'visitor', doorway: ROOM }, [-4.5, 0, 9], [-0.6, 0, 9], [-0.3, 0, 12], [-0.3, 0, 25]),
    walk({ who: 'visitor', doorway: ROOM }, [0.2, 0, -2], [-0.4, 0, 7], [-0.8, 0, 9], [-4.5, 0, 9]),
    together(
      walk({ who: 'visitor', speed: 1.3 }, [-0.5, 0, -2], [-0.5, 0, 24]),
      later(3, walk({ who: 'guard', speed: 1.3 }, [0.6, 0, 25], [0.6, 0, -2])),
    ),
  ],
};
