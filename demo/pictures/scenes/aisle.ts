/*
 * Sets up a warehouse aisle between two rows of racks, seen from above head height along z. The
 * racks are built bay by bay, and rolls of the dice decide which places are empty and what the
 * goods look like. Workers, a visitor and a forklift move through the lane between the racks.
 */
import { together } from '../acts/Act';
import { drive } from '../acts/drive';
import { walk } from '../acts/walk';
import { diceFor, pick } from '../dice';
import { many } from '../many';
import { ceilingLamp } from '../props/indoors';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, type Solid } from '../space/solids';
import { ground, large, sideWall, stripe, wall } from '../space/surfaces';
import { type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

const dice = diceFor('aisle', 4);
const GOODS = ['#a08360', '#9c8160', '#8f7a5c', '#5f7284', '#a9a9a2', '#ab8c66'] as const;
const LENGTH = 2.7;
/**
 * Beyond the last bay, which ends at 12 * 2.7 = 32.4, so that people come round the end of the
 * left rack and not through it.
 */
const FAR_END: Point = [-4, 0, 34];

/** One bay of the racks on one side: two posts, and four shelves with goods. */
function bay(side: 1 | -1, index: number): Thing[] {
  const put = (solid: Solid) => thing([solid], [side * 2.4, 0, index * LENGTH]);
  const goods = (y: number, lot: number): Thing[] => {
    if (dice(lot) < 0.12) return [];
    // A roll of 0.5 gives a height of 0.75 + 0.3 = 1.05, which fits the 1.53 between the top of
    // one shelf and the next shelf.
    const size: Point = [0.8 + dice(lot + 500) * 0.15, 0.75 + dice(lot + 900) * 0.6, 1.05];
    return [put(block(pick(dice, lot + 1300, GOODS), [side * 0.05, y, lot % 2 ? 0.72 : 1.98], size))];
  };
  // The posts stand at the near end; the next bay supplies those at the far end.
  return [
    put(block('#2f4f86', [-0.5, 0, 0], [0.1, 7, 0.1])),
    put(block('#2f4f86', [0.5, 0, 0], [0.1, 7, 0.1])),
    ...many(4, (level) => {
      const y = 0.1 + level * 1.65;
      // Even, and unique for each shelf: the left side adds 0 and the right side 2, which leaves
      // the odd number after it for the second place. Bay 1, level 2 on the right gives 40 + 8 + 2
      // = 50, so lot 50 lies at z 1.98 and lot 51 at 0.72.
      const lot = index * 40 + level * 4 + side + 1;
      const shelf = put(block('#d0682a', [0, y, LENGTH / 2], [1.05, 0.12, LENGTH - 0.12]));
      return [shelf, ...goods(y + 0.12, lot), ...goods(y + 0.12, lot + 1)];
    }).flat(),
  ];
}

export const aisle: Scene = {
  view: { eye: [0.15, 4, -1.6], target: [0, 1.2, 9], angle: 78 },
  light: () =>
    indoors({
      ambient: [0.8, 0.81, 0.82],
      lamps: lampsAt({ tint: [0.6, 0.6, 0.56], reach: 5 }, [0, 7, 3], [0, 7, 11], [0, 7, 19]),
      haze: { color: [62, 67, 70], reach: 34 },
    }),
  // The stripes and lamps come last because they are painted over the floor and the ceiling.
  build: () => ({
    surfaces: [
      large(ground('#6d7071', [-12, 0, -4], [24, 50])),
      large(wall('#545a5e', [-12, 0, 45], [24, 9])),
      large(sideWall('#545a5e', [-11, 0, -4], [50, 9])),
      large(sideWall('#545a5e', [11, 0, -4], [50, 9])),
      large(ground('#4f565a', [-12, 8, -4], [24, 50])),
      stripe('#d9b23c', [-1.75, 0, -4], [-1.75, 0, 40], 0.1),
      stripe('#d9b23c', [1.75, 0, -4], [1.75, 0, 40], 0.1),
      ...many(7, (index) => ceilingLamp([0, 7.95, 2 + index * 5], [0.5, 2.6])),
    ],
    things: many(12, (index) => [...bay(-1, index), ...bay(1, index)]).flat(),
  }),
  acts: [
    walk({ who: 'worker', speed: 1.5 }, FAR_END, [0.5, 0, 34], [1, 0, 8], 6, [-0.4, 0, 1], [-0.6, 0, -3]),
    drive({ vehicle: 'forklift', speed: 3 }, [9, 0, 36], [0.4, 0, 34], [0.2, 0, 12], 3, [0.1, 0, -4]),
    together(
      walk({ who: 'worker', speed: 1.7 }, FAR_END, [0, 0, 34], [0.9, 0, 9], 6, [0, 0, 34], FAR_END),
      walk({ who: 'visitor' }, [-0.7, 0, -3], [-0.7, 0, 8.5], 16, [-0.7, 0, -3]),
    ),
  ],
};
