/*
 * Shows an aisle between two rows of server cabinets, full of small lamps. The cabinets are
 * generated: for each unit in each cabinet, numbered dice throws decide whether lamps exist, where
 * they sit, their color and whether they blink. As everything hangs on the number, the room looks
 * the same whenever it is built. Only the visitors move, and there is no fixture.
 */
import { walk } from '../acts/walk';
import { diceFor, pick } from '../dice';
import { many } from '../many';
import { ceilingLamp } from '../props/indoors';
import { lampsAt } from '../space/light';
import { block, plate, type Solid } from '../space/solids';
import { ground, joint, large, wall } from '../space/surfaces';
import { thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

const dice = diceFor('serverroom', 5);
/**
 * Distance between cabinets along the aisle. The bodies are 0.02 narrower, which leaves a dark
 * slit between neighbours.
 */
const WIDTH = 0.8;
/**
 * Green stands here twice, to give it a double share when a color is picked.
 */
const LAMPS = ['#57e389', '#57e389', '#57b6f2', '#f0b73f'] as const;

/** A cabinet on the left (-1) or the right (1), with its lamps towards the aisle. */
function cabinet(side: 1 | -1, index: number): Solid[] {
  // The front of a cabinet lies at its own x of 0, so the left one must face right. Offsets of
  // `-side` times a small number bring panels and lamps out into the aisle, on both sides alike.
  const front = side < 0 ? 'right' : 'left';
  const lamp = (y: number, seed: number): Solid[] => {
    // For even throws about half of the possible lamps are left out; an empty list adds nothing
    // when spread.
    if (dice(seed) < 0.5) return [];
    // A blinking lamp gets its own seed as the value, so lamps don't all share one rhythm; the
    // others get no value.
    const blink = dice(seed + 1000) < 0.6 ? seed : undefined;
    // At most 0.25 from the middle, so a lamp stays on its panel, which reaches 0.34 to either
    // side.
    const z = (dice(seed + 2000) - 0.5) * 0.5;
    return [
      plate(pick(dice, seed + 3000, LAMPS), [-side * 0.02, y, z], [0.05, 0.05], front, {
        glow: 'always',
        blink,
      }),
    ];
  };
  return [
    block('#171b1f', [side * 0.5, 0, 0], [1, 2.2, WIDTH - 0.02]),
    ...many(9, (unit) => {
      // Each unit owns four seeds: two for the left cabinet, two for the right. Unit 3 of the
      // right cabinet 2 gets 100 + 12 + 2 = 114, and its second lamp 115. Nine units need 36 of
      // the 50 seeds for each index, and 18 cabinets a side stay below 1000, so the throws at
      // +1000, +2000 and +3000 meet no other seed. More units or cabinets need wider steps.
      const [y, seed] = [0.25 + unit * 0.23, index * 50 + unit * 4 + side + 1];
      return [
        plate('#343c43', [-side * 0.01, y, 0], [WIDTH - 0.12, 0.19], front),
        ...lamp(y, seed),
        ...lamp(y, seed + 1),
      ];
    }).flat(),
  ];
}

export const serverroom: Scene = {
  view: { eye: [0.2, 2.55, -0.9], target: [0, 0.95, 5], angle: 80 },
  light: () =>
    indoors({
      ambient: [0.72, 0.8, 0.88],
      lamps: lampsAt({ tint: [0.4, 0.46, 0.5], reach: 2 }, [0, 2.8, 2], [0, 2.8, 6], [0, 2.8, 10]),
      haze: { color: [30, 37, 43], reach: 14 },
    }),
  build: () => ({
    surfaces: [
      large(ground('#73797d', [-3, 0, -3], [6, 21])),
      large(ground('#39424a', [-3, 3, -3], [6, 21])),
      large(wall('#454e56', [-3, 0, 17], [6, 3])),
      ...many(30, (index) => joint([-1, 0, -2 + index * 0.6], [1, 0, -2 + index * 0.6])),
      ...many(3, (index) => joint([-0.6 + index * 0.6, 0, -2], [-0.6 + index * 0.6, 0, 17])),
      ...many(5, (index) => ceilingLamp([0, 2.99, 1 + index * 3], [0.5, 1.3])),
    ],
    things: many(18, (index) => [
      thing(cabinet(-1, index), [-1, 0, 0.6 + index * WIDTH]),
      thing(cabinet(1, index), [1, 0, 0.6 + index * WIDTH]),
    ]).flat(),
  }),
  acts: [
    walk(
      { who: 'visitor', speed: 1.2 },
      [0.2, 0, 16.5],
      [0.1, 0, 6],
      [0.3, 0, 5],
      12,
      [0, 0, 8],
      [0, 0, 16.5],
    ),
    walk({ who: 'visitor', speed: 1.2 }, [-0.2, 0, -2], [0, 0, 8], [-0.3, 0, 9], 8, [0, 0, 7], [0, 0, -2]),
  ],
};
