/*
 * Builds what stands or hangs in rooms. Tables and chairs are bare solids around their own origin,
 * with their feet at height 0, and the caller places them; a plant is already a thing at its
 * place, and a lamp is a single face.
 */
import type { Point } from '../space/points';
import { bar, block, type Face, type Solid, tube } from '../space/solids';
import { ground } from '../space/surfaces';
import { type Thing, thing } from '../space/things';

/** A lamp in a ceiling, `at` its middle. */
export const ceilingLamp = ([x, y, z]: Point, [width, depth]: readonly [number, number]): Face =>
  ground('#fbfdfb', [x - width / 2, y, z - depth / 2], [width, depth], { glow: 'always' });

/** A table on four legs. */
export function table(color: string, [width, height, depth]: Point): Solid[] {
  // Legs stand 0.06 in from the edges, measured to their middle.
  const [x, z] = [width / 2 - 0.06, depth / 2 - 0.06];
  const legs: Point[] = [
    [x, 0, z],
    [-x, 0, z],
    [x, 0, -z],
    [-x, 0, -z],
  ];
  // The top is part of the height: at 0.75 the legs end at 0.71, where the board begins.
  return [
    ...legs.map((at) => block('#5b6166', at, [0.05, height - 0.04, 0.05])),
    block(color, [0, height - 0.04, 0], [width, 0.04, depth]),
  ];
}

/** A chair that faces along z. */
export const chair = (color: string): Solid[] => [
  ...[-0.18, 0.18].flatMap((x) =>
    [-0.18, 0.18].map((z) => block('#4b5156', [x, 0, z], [0.035, 0.43, 0.035])),
  ),
  block(color, [0, 0.43, 0], [0.44, 0.05, 0.44]),
  bar(color, [0, 0.48, -0.2], [0, 0.9, -0.26], 0.42, 0.04),
];

/** A plant in a pot. */
export const plant = (at: Point): Thing =>
  thing(
    [
      tube('#d7d5cf', [0, 0, 0], [0, 0.45, 0], [0.18, 0.24]),
      tube('#47683f', [0, 0.45, 0], [0, 1.0, 0], [0.2, 0.5]),
      tube('#55784a', [0, 1.0, 0], [0, 1.6, 0], [0.5, 0.12]),
    ],
    at,
  );
