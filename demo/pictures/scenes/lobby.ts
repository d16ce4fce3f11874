/*
 * Describes a reception hall behind a glass front, as data plus a few functions. What stands still
 * comes from `build`, while the door is made anew by `fixture` from a number that says how far it
 * is open. The street wall is one shared object: it closes the view through the door and is also
 * handed to the walks that pass through there. Those walks share one list of points, used forwards
 * to come in and reversed to go out. Positions are in metres, with y upwards and the floor at 0.
 */
import { later, together } from '../acts/Act';
import { outfitOf, walk } from '../acts/walk';
import { diceFor } from '../dice';
import { many } from '../many';
import { ceilingLamp, chair, plant } from '../props/indoors';
import { person } from '../props/person';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block } from '../space/solids';
import { ground, joint, large, sideWall, wall } from '../space/surfaces';
import { type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

/**
 * The z of the glass front. The door halves stand 0.05 before it and the frame bars 0.02, so both
 * come out in front of the panes.
 */
const GLASS = 9;
const FRAME = '#41484d';
/**
 * Spans x from 0 to 2, with its middle at 1, where the walks cross the front and the door halves
 * meet. Closed, these are centred on 0.5 and 1.5; at `open` 1 they are at -0.42 and 2.42, which
 * leaves about 1.86 metres free. Moving the doorway means changing all three places.
 */
const STREET = wall('#a6a8a4', [0, 0, GLASS], [2, 2.6], { glow: 'day' });

/** From the street through the door. */
const IN: Point[] = [
  [6, 0, 11.5],
  [1, 0, 11],
  [1, 0, 6.5],
];

/** The two halves of the glass door, which slide apart. */
const slidingDoor = (open: number): Thing[] =>
  [-1, 1].map((side) =>
    thing(
      [
        block(FRAME, [0, 0, 0], [0.98, 0.08, 0.04]),
        block(FRAME, [-0.46, 0.08, 0], [0.06, 2.44, 0.04]),
        block(FRAME, [0.46, 0.08, 0], [0.06, 2.44, 0.04]),
        block(FRAME, [0, 2.52, 0], [0.98, 0.08, 0.04]),
      ],
      [1 + side * (0.5 + open * 0.92), 0, GLASS - 0.05],
      0,
      { hasShadow: false },
    ),
  );

/**
 * Built around its own origin on the floor and placed by `build`. The top reaches 0.125 beyond the
 * body towards low x, the visitors' side, but only 0.025 towards the guard, who stands at higher
 * x.
 */
const desk = [
  block('#5b4a3d', [0, 0, 0], [0.7, 1.05, 4]),
  block('#d9d9d4', [-0.05, 1.05, 0], [0.85, 0.06, 4.2]),
  block('#23282c', [0.1, 1.11, 0.9], [0.05, 0.35, 0.55]),
];

export const lobby: Scene = {
  view: { eye: [-6.5, 3.7, -2.5], target: [0.4, 0.8, 4.6], angle: 80 },
  // The clock is passed on because this room has windows; its panes are marked with a `day` glow.
  light: (clock) =>
    indoors({
      ambient: [0.96, 0.95, 0.92],
      lamps: lampsAt({ tint: [0.35, 0.33, 0.28], reach: 3 }, [-3, 3.8, 4], [3, 3.8, 4], [6, 3.8, 1]),
      haze: { color: [170, 172, 168], reach: 90 },
      clock,
    }),
  // The three day-lit walls at GLASS share plane and left corner and differ in height and color,
  // so no depth ranks them: keep their order. The panels on the right wall step inwards by 0.01
  // each, from 8 to 7.98 and 7.97, and the ceiling lamps hang 0.01 below the ceiling at 4, so that
  // none shares a plane with what is behind it.
  build: () => ({
    surfaces: [
      large(ground('#8b8983', [-9, 0, -6], [18, 15])),
      large(ground('#d5d6d2', [-9, 4, -6], [18, 15])),
      large(sideWall('#a39e97', [8, 0, -6], [15, 4])),
      large(sideWall('#b9b7b0', [-9, 0, -6], [15, 4])),
      wall('#a9c3d3', [-9, 0, GLASS], [17, 4], { glow: 'day' }),
      wall('#7f9a72', [-9, 0, GLASS], [17, 1.25], { glow: 'day' }),
      wall('#a6a8a4', [-9, 0, GLASS], [17, 0.55], { glow: 'day' }),
      ...[-9, -8, -6, -4, -2, 0, 2, 4, 6, 8].map((x) => wall(FRAME, [x - 0.04, 0, GLASS - 0.02], [0.08, 4])),
      ...[0, 2.6, 3.92].map((y) => wall(FRAME, [-9, y, GLASS - 0.02], [17, 0.08])),
      sideWall('#1e587c', [7.98, 1.6, 1], [4.4, 1.5]),
      sideWall('#e8edf0', [7.97, 2.2, 1.8], [2.8, 0.28]),
      ...many(5, (index) => joint([-6 + index * 3, 0, -6], [-6 + index * 3, 0, 9])),
      ...many(3, (index) => joint([-9, 0, index * 3], [8, 0, index * 3])),
      ...many(6, (index) => ceilingLamp([-4 + (index % 3) * 4, 3.99, index < 3 ? 1 : 5], [1.2, 1.2])),
      ground('#3b4247', [-0.4, 0, 6.6], [2.8, 2.2]),
    ],
    things: [
      thing(desk, [5.2, 0, 3.2]),
      thing(person(outfitOf('guard', diceFor('reception', 1)), 'standing'), [6.3, 0, 2.9], -Math.PI / 2),
      ...many(3, (index) => thing(chair('#46586a'), [-4.6, 0, 5.2 + index * 0.75], Math.PI / 2)),
      thing([block('#77604c', [0, 0, 0], [0.9, 0.4, 0.9])], [-3, 0, 6]),
      plant([-4.7, 0, 4.3]),
      plant([7.2, 0, 7.8]),
    ],
  }),
  fixture: slidingDoor,
  acts: [
    walk({ who: 'visitor', doorway: STREET }, ...IN, [3.9, 0, 3.6], 9, [2, 0, 1], [-3, 0, -5]),
    walk({ who: 'visitor', doorway: STREET }, [-2, 0, -5], ...IN.toReversed()),
    together(
      walk({ who: 'visitor' }, [-8, 0, 2], [-3.6, 0, 5.6], 12, [1, 0, 1], [3, 0, -5]),
      later(6, walk({ who: 'visitor' }, [4, 0, -5], [4, 0, 2.4], 8, [3, 0, -5])),
    ),
  ],
};
