import type { Point } from '../space/points';
import { block, type Finish, face, flat, plate, type Solid, tube } from '../space/solids';
import { type Thing, thing } from '../space/things';

const GLASS = '#1f2a33';
const TYRE = '#1a1c1f';
const RIM = '#8b9096';

/** The visible side of a wheel with the tyre below the body; `x` is the outside. */
export const wheel = ([x, y, z]: Point, radius: number): Solid[] => {
  const out = Math.sign(x);
  return [
    block(TYRE, [x - out * 0.12, 0, z], [0.22, 0.2, radius]),
    tube(TYRE, [x, y, z], [x + out * 0.04, y, z], radius),
    tube(RIM, [x + out * 0.04, y, z], [x + out * 0.05, y, z], radius * 0.55),
  ];
};

/** Lamps at both ends of a vehicle, `across` apart. While it is in use they shine at night. */
export function lamps(
  across: number,
  height: number,
  [front, back]: readonly [number, number],
  isUsed = true,
): Solid[] {
  const shine = (halo: number): Finish => (isUsed ? { glow: 'night', halo } : {});
  return [-across / 2, across / 2].flatMap((x) => [
    plate('#fdf6df', [x, height, front], [0.36, 0.15], 'front', shine(2.2)),
    plate('#c8281e', [x, height, back], [0.34, 0.14], 'back', shine(0.9)),
  ]);
}

/** What headlights light up on the ground before a vehicle. */
export const beam = (at: Point, turn: number): Thing =>
  thing(
    [0.6, 0.9, 1.2, 1.6, 2].map((width, index) =>
      flat(
        face(
          '#fff3d2',
          [
            [-0.7, 0, 2.2],
            [-width * 1.4, 0, 5.5 + index],
            [width * 1.4, 0, 5.5 + index],
            [0.7, 0, 2.2],
          ],
          { glow: 'night', opacity: 0.12 },
        ),
      ),
    ),
    at,
    turn,
    { hasShadow: false },
  );

/** A car that faces along z. */
export function car(color: string, isUsed = true): Solid[] {
  return [
    ...[-0.89, 0.89].flatMap((x) => [...wheel([x, 0.33, 1.35], 0.33), ...wheel([x, 0.33, -1.3], 0.33)]),
    block('#24272b', [0, 0.2, 0], [1.74, 0.18, 4.2]),
    block(color, [0, 0.38, 0], [1.78, 0.52, 4.3], { top: [0.94, 0.96] }),
    block(GLASS, [0, 0.9, -0.25], [1.6, 0.48, 2.6], { top: [0.8, 0.62], lean: -0.1 }),
    block(color, [0, 1.38, -0.35], [1.28, 0.04, 1.62]),
    ...lamps(1.25, 0.64, [2.16, -2.16], isUsed),
    plate('#dfe3e4', [0, 0.5, 2.17], [0.5, 0.11], 'front'),
    plate('#dfe3e4', [0, 0.62, -2.17], [0.5, 0.11], 'back'),
  ];
}
