/*
 * Shows a packing hall with two conveyor belts whose parcels move in an endless loop. Belts, loads
 * and walls are fixed and come from `build`; parcels and the workers beside them are computed by
 * `fixture` from a single state that goes from 0 to 1 in one run. Nothing is remembered between
 * calls: the same state gives the same places. The two ends of a run must therefore look alike, or
 * the picture would jump.
 */
import { machine, together } from '../acts/Act';
import { outfitOf, walk } from '../acts/walk';
import { type Dice, diceFor, pick } from '../dice';
import { many } from '../many';
import { load } from '../props/goods';
import { ceilingLamp } from '../props/indoors';
import { person } from '../props/person';
import { lampsAt } from '../space/light';
import type { Point } from '../space/points';
import { block, plate, type Solid, tube } from '../space/solids';
import { ground, large, sideWall, stripe, wall } from '../space/surfaces';
import { copies, type Thing, thing } from '../space/things';
import { indoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Height on which parcels lie. The side rails of the belt end at 0.62 + 0.3 = 0.92, so a wide
 * parcel that lies askew passes over them instead of cutting into them.
 */
const HEIGHT = 0.93;
/**
 * Placed at z 4, a belt reaches from -9 to 17. Parcel centres run from -8 to just under 16.7, so
 * they stay on it.
 */
const LENGTH = 26;

/**
 * Metres from one parcel centre to the next. GAP times PARCELS is the length of the loop, 24.7,
 * and has to stay below LENGTH.
 */
const GAP = 1.9;
const PARCELS = 13;

/** Seconds in which the last parcel comes to where the first one was. */
const RUN = 36;

const belt: Solid[] = [
  block('#3b6f8f', [-0.5, 0.62, 0], [0.08, 0.3, LENGTH]),
  block('#3b6f8f', [0.5, 0.62, 0], [0.08, 0.3, LENGTH]),
  block('#2c3135', [0, 0.7, 0], [0.92, 0.18, LENGTH]),
  ...many(9, (index) => block('#6b7379', [0, 0, -12 + index * 3], [0.9, 0.62, 0.09])),
];

/**
 * Each throw number decides one property, so the same dice give the same parcel on each call. That
 * matters because parcels are rebuilt for each state.
 */
function parcel(x: number, z: number, dice: Dice): Thing {
  // For throws from 0 to 1 the width lies between 0.4 and 0.75, narrower than the belt of 0.92.
  const [width, height, depth] = [0.4 + dice(1) * 0.35, 0.2 + dice(2) * 0.35, 0.45 + dice(3) * 0.4];
  return thing(
    [
      block(
        pick(dice, 4, ['#b08f66', '#a3835d', '#c2a57d', '#d8d5cb']),
        [0, HEIGHT, 0],
        [width, height, depth],
      ),
      block('#d9c9a5', [0, HEIGHT + height, 0], [0.06, 0.004, depth]),
    ],
    [x, 0, z],
    dice(5) * 0.5 - 0.25,
    { hasShadow: false },
  );
}

/** The parcels on the belt at `x`, and who looks after them. After a run they lie as before. */
function line(x: number, state: number): Thing[] {
  // Asked for anew in each call, with `x` telling the belts apart. Parcels keep their looks during
  // a run only as long as equal arguments give equal throws.
  const dice = diceFor('packing', x);
  // A state of 1 moves everything by one whole loop, which puts each parcel back where it began.
  const moved = state * PARCELS * GAP;
  // Six full swings of 0.35 radians to either side in a run. A whole number makes the sine 0 at
  // both ends, so the worker doesn't jerk when the run starts again.
  const turn = -Math.PI / 2 + Math.sin(state * 12 * Math.PI) * 0.35;
  return [
    ...many(PARCELS, (index) => {
      // Parcels travel towards low z and reappear at the far end. The added loop length keeps the
      // left side from going negative, as `%` would keep the minus sign. Parcel 2 at state 0.5:
      // 3.8 - 12.35 + 24.7 = 16.15, which puts it at z 8.15.
      const along = (index * GAP - moved + PARCELS * GAP) % (PARCELS * GAP);
      // Ten throw numbers are set aside for each parcel, which uses 1 to 5: parcel 3 takes 31 to
      // 35, so neighbours don't share throws.
      return parcel(x, along - 8, (throwNumber) => dice(index * 10 + throwNumber));
    }),
    thing(person(outfitOf('worker', dice), 'standing', true), [x + 1.05, 0, 2.2 + x * 0.7], turn),
  ];
}

export const packing: Scene = {
  view: { eye: [-3.6, 4.3, -5], target: [1.2, 0.6, 3.4], angle: 76 },
  // Takes no clock, so the light here is the same at all hours.
  light: () =>
    indoors({
      ambient: [0.9, 0.91, 0.9],
      lamps: lampsAt({ tint: [0.3, 0.3, 0.28], reach: 5 }, [2, 6, 0], [2, 6, 8]),
      haze: { color: [124, 130, 132], reach: 60 },
    }),
  build: () => ({
    surfaces: [
      large(ground('#7f8482', [-12, 0, -10], [36, 32])),
      large(wall('#b3b8b7', [-12, 0, 20], [36, 7])),
      large(sideWall('#b3b8b7', [16, 0, -10], [32, 7])),
      large(ground('#a3a9aa', [-12, 7, -10], [36, 32])),
      ...[-1.3, 2.3, 6.9].map((x) => stripe('#d9b23c', [x, 0, -10], [x, 0, 20], 0.1)),
      ...many(9, (index) =>
        ceilingLamp([-2 + (index % 3) * 6, 6.98, 2 + Math.floor(index / 3) * 7], [0.5, 3]),
      ),
    ],
    things: [
      ...copies(belt, [0, 0, 4], [4.6, 0, 4]),
      ...copies(
        load(),
        ...many(9, (index): Point => [9 + (index % 3) * 2, 0, 1.5 + Math.floor(index / 3) * 4.5]),
      ),
      ...copies(load(), [-5.2, 0, 9], [-5.2, 0, 11], [-5.4, 0, 13]),
      ...copies(
        [tube('#c9a227', [0, 0, 0], [0, 1.2, 0], 0.12), tube('#8f979b', [0, 1.2, 0], [0, 7, 0], 0.12)],
        [-7, 0, 15],
        [8, 0, 15],
        [14, 0, 15],
      ),
      thing(
        [
          block('#dfe2e1', [0, 0, 0], [0.25, 1.5, 0.6]),
          plate('#57b6f2', [-0.13, 1.2, 0], [0.4, 0.3], 'left', { glow: 'always' }),
        ],
        [2.1, 0, 8],
      ),
    ],
  }),
  bustle: 0.9,
  // The two x values must match those at which `build` places the belts, or the parcels would
  // float beside them.
  fixture: (state) => [...line(0, state), ...line(4.6, state)],
  acts: [
    machine(RUN),
    together(machine(RUN), walk({ who: 'worker' }, [7.8, 0, 19], [7.9, 0, 3], 8, [7.6, 0, -8])),
  ],
};
