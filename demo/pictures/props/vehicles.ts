/*
 * Builds vehicles as plain lists of solids, centred near the origin with the wheels on the ground
 * at height 0, so that a caller can place and turn them as a whole. Parts are stacked by hand: the
 * height at which one block ends is written again as the start of the next, so a change to one
 * height has to be carried upwards. The forklift draws its own seated driver from the colours of
 * an outfit, because the legs have to lie along the seat.
 */
import { bar, block, plate, type Solid } from '../space/solids';
import { lamps, wheel } from './car';
import { container, load } from './goods';
import type { Outfit } from './person';

const GLASS = '#1f2a33';
const STEEL = '#2b2f34';

/** A delivery van that faces along z. */
export function van(color: string): Solid[] {
  // The lower body ends at 0.42 + 0.75 = 1.17, where the upper body and the windscreen start. The
  // front plate sits at 2.71, just clear of the body, which ends at 5.4 / 2 = 2.7.
  return [
    ...[-0.98, 0.98].flatMap((x) => [...wheel([x, 0.36, 1.7], 0.36), ...wheel([x, 0.36, -1.6], 0.36)]),
    block(STEEL, [0, 0.22, 0], [1.9, 0.2, 5.3]),
    block(color, [0, 0.42, 0], [1.96, 0.75, 5.4]),
    block(color, [0, 1.17, -0.75], [1.96, 1.05, 3.9], { top: [0.94, 0.98] }),
    block(GLASS, [0, 1.17, 1.75], [1.86, 0.85, 1.1], { top: [0.9, 0.45], lean: -0.28 }),
    block(color, [0, 2.02, 1.42], [1.68, 0.1, 0.45]),
    ...lamps(1.5, 0.75, [2.71, -2.71]),
    plate('#dfe3e4', [0, 0.55, 2.71], [0.5, 0.11], 'front'),
    plate('#3a4046', [0, 1.7, -2.68], [1.5, 0.5], 'back'),
  ];
}

/** The trailer of a lorry. Its open end faces along z. */
export function trailer(color: string, length: number): Solid[] {
  // The axles keep fixed distances from the ends. A length of 9 gives -3.1, -1.9 and 3.2: a pair
  // at the closed end and a single one near the open end.
  const wheels = [-length / 2 + 1.4, -length / 2 + 2.6, length / 2 - 1.3];
  return [
    ...[-1.2, 1.2].flatMap((x) => wheels.flatMap((z) => wheel([x, 0.48, z], 0.48))),
    block(STEEL, [0, 0.7, 0], [2.3, 0.35, length - 0.2]),
    block(color, [0, 1.05, 0], [2.5, 2.75, length]),
    ...[-1.26, 1.26].map((x) => plate('#3d6f94', [x, 1.5, 0], [length - 1, 0.28], x < 0 ? 'left' : 'right')),
  ];
}

/** A lorry that faces along z, with a container on its back. */
export const lorry = (color: string, cargo: string): Solid[] => [
  ...[-1.15, 1.15].flatMap((x) => [-4, -2.9, 0.4, 3.3].flatMap((z) => wheel([x, 0.48, z], 0.48))),
  block(STEEL, [0, 0.7, -0.2], [2.2, 0.35, 9]),
  ...container(cargo, 1.05, -1.1),
  block(color, [0, 0.7, 3.5], [2.4, 1.35, 1.9]),
  block(GLASS, [0, 2.05, 3.5], [2.36, 0.85, 1.88], { top: [0.96, 0.86], lean: -0.1 }),
  block(color, [0, 2.9, 3.4], [2.28, 0.35, 1.62]),
  ...lamps(1.9, 0.95, [4.46, -4.71]),
];

/** A forklift truck that faces along z, with a driver and, if `isLoaded`, a pallet on its fork. */
export function forklift(driver: Outfit, isLoaded: boolean): Solid[] {
  const body = '#dfa126';
  // The posts lean inwards, from x 0.5 at the bottom to 0.45 at the top, and `top` is the z of the
  // upper end. They stop at 2.1, where the roof block starts, and their upper ends at z 0.2 and
  // -0.8 lie under its span from -0.875 to 0.275.
  const post = (x: number, z: number, top: number) => bar(STEEL, [x, 0.95, z], [x * 0.9, 2.1, top], 0.07);
  return [
    ...[-0.56, 0.56].flatMap((x) => [...wheel([x, 0.27, 0.45], 0.27), ...wheel([x, 0.25, -0.85], 0.25)]),
    block(STEEL, [0, 0.15, -0.2], [1.08, 0.2, 1.7]),
    block(body, [0, 0.35, -0.25], [1.1, 0.45, 1.6], { top: [0.96, 0.96] }),
    block('#3b4046', [0, 0.8, -0.75], [1, 0.35, 0.6], { top: [0.9, 0.8] }),
    block(driver.legs, [0, 0.8, -0.12], [0.4, 0.18, 0.55]),
    block(driver.vest ?? driver.top, [0, 0.98, -0.3], [0.42, 0.5, 0.25], { top: [1.1, 0.9] }),
    block(driver.skin, [0, 1.5, -0.28], [0.17, 0.22, 0.19]),
    block(driver.helmet ?? driver.hair, [0, 1.72, -0.28], [0.24, 0.12, 0.28], { top: [0.65, 0.65] }),
    post(-0.5, 0.42, 0.2),
    post(0.5, 0.42, 0.2),
    post(-0.5, -0.95, -0.8),
    post(0.5, -0.95, -0.8),
    block(STEEL, [0, 2.1, -0.3], [1, 0.06, 1.15]),
    block('#ff9a2a', [0, 2.16, -0.6], [0.12, 0.12, 0.12], { glow: 'always', halo: 0.9, blink: 1 }),
    bar('#1f2226', [-0.3, 0.1, 0.68], [-0.3, 2.2, 0.68], 0.09, 0.12),
    bar('#1f2226', [0.3, 0.1, 0.68], [0.3, 2.2, 0.68], 0.09, 0.12),
    ...(isLoaded
      ? load(0.28, 1.45)
      : [-0.25, 0.25].map((x) => block('#4a4f55', [x, 0.12, 1.25], [0.12, 0.05, 1.05]))),
  ];
}
