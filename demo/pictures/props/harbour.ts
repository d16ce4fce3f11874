import { many } from '../many';
import type { Point } from '../space/points';
import { bar, block, plate, type Solid } from '../space/solids';

/** Which strokes of a seven-part digit shine: top, middle and foot, then the upright ones from the left. */
const STROKES: Readonly<Record<string, string>> = {
  0: 'tf1234',
  1: '24',
  2: 'tmf23',
  4: 'm124',
  6: 'tmf134',
  8: 'tmf1234',
};

/** A digit of light, 0.3 metres high, that is read from the left of its thing. */
function digit(value: string, [x, y, z]: Point): Solid[] {
  const places: Readonly<Record<string, readonly [up: number, along: number, isUpright: boolean]>> = {
    t: [0.15, 0, false],
    m: [0, 0, false],
    f: [-0.15, 0, false],
    1: [0.075, 0.08, true],
    2: [0.075, -0.08, true],
    3: [-0.075, 0.08, true],
    4: [-0.075, -0.08, true],
  };
  return [...(STROKES[value] ?? '')].flatMap((stroke) => {
    const [up, along, isUpright] = places[stroke] ?? [0, 0, false];
    const size = isUpright ? ([0.035, 0.13] as const) : ([0.14, 0.035] as const);
    return plate('#ff5a36', [x, y + up, z + along], size, 'left', { glow: 'always' });
  });
}

/** The board that tells a driver the weight in kilograms. */
export const weightBoard = (weight: string): Solid[] => [
  block('#596066', [0, 0, 0], [0.14, 2.6, 0.14]),
  block('#15181b', [0, 2.6, 0], [0.2, 0.65, 1.7]),
  ...[...weight].flatMap((value, index) => digit(value, [-0.11, 2.93, 0.56 - index * 0.28])),
];

/** The platform on which lorries are weighed, along z, with a ramp at each end. */
export const weighbridge: readonly Solid[] = [
  block('#4c5358', [0, 0, 0], [3.6, 0.35, 12]),
  ...[-1, 1].map((end) => block('#8d8f88', [0, 0, end * 7.2], [3.6, 0.2, 2.4])),
  ...[-1.75, 1.75].map((x) => block('#d8ab35', [x, 0.35, 0], [0.12, 0.22, 12])),
];

/** A crane that lifts containers from ships; its arm reaches out along x. */
export function crane(color: string): Solid[] {
  const feet: Point[] = [
    [-8, 0, -6],
    [8, 0, -6],
    [-8, 0, 6],
    [8, 0, 6],
  ];
  return [
    ...feet.map(([x, , z]) => bar(color, [x, 0, z], [x, 26, z * 0.8], 1.2)),
    ...[-6, 6].flatMap((z) => [block(color, [0, 9, z * 0.93], [16, 1, 0.8])]),
    block(color, [10, 26, 0], [62, 1.8, 3]),
    block('#dfe2e2', [-12, 27.8, 0], [9, 3.2, 4]),
    bar(color, [8, 27.8, 0], [5, 42, 0], 1),
    ...many(2, (index) => bar(color, [5, 42, 0], [22 + index * 15, 27.8, 0], 0.35)),
    bar(color, [5, 42, 0], [-16, 27.8, 0], 0.35),
  ];
}
