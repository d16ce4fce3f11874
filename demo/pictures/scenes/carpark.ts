/*
 * Sets up a car park with three rows of places, a lane between the first two, and trees and a
 * house behind. Cars, a van and visitors pass through the lane around z 3.6.
 */
import { later, together } from '../acts/Act';
import { drive, PAINTS } from '../acts/drive';
import { walk } from '../acts/walk';
import { diceFor, pick } from '../dice';
import { many } from '../many';
import { car } from '../props/car';
import { house, streetLamp, tree } from '../props/outdoors';
import { lampsAt } from '../space/light';
import { ground, large, stripe } from '../space/surfaces';
import { type Thing, thing } from '../space/things';
import { outdoors } from './daylight';
import type { Scene } from './Scene';

/**
 * Shared by the cars, the trees and the house. The factors 10, 20 and 30 give a place separate
 * rolls for being taken, for its paint and for how far the car stands from the middle.
 */
const dice = diceFor('carpark', 1);
/**
 * The x of the middle of each place, from -18 to 24. The lines are drawn at x + 1.4, half of the
 * spacing, so both numbers must change together.
 */
const PLACES = many(16, (index) => -18 + index * 2.8);
/**
 * Used for the posts and for their light. The posts stand at z 11.7, midway between the rows at 9
 * and 14.4.
 */
const LAMPS = [-8, 8, 24];

/** A row of parked cars with some free places. */
const parked = (z: number, turn: number): Thing[] =>
  PLACES.filter((x) => dice(x * 10 + z) < 0.7).map((x) =>
    thing(car(pick(dice, x * 20 + z, PAINTS), false), [x, 0, z + dice(x * 30 + z) * 0.4], turn),
  );

export const carpark: Scene = {
  view: { eye: [-5, 6.5, -13], target: [0.5, 0.5, 2], angle: 74 },
  // `outdoors` leaves the lamps out by day and scales their tint by the darkness at dusk.
  light: (clock) =>
    outdoors(clock, {
      lamps: LAMPS.flatMap((x) => lampsAt({ tint: [1.25, 1, 0.66], reach: 6 }, [x, 5.5, 10.6])),
    }),
  // The grass starts at z 21, but the asphalt reaches -20 + 42 = 22, so the grass must come later
  // to cover the last metre.
  build: () => ({
    surfaces: [
      large(ground('#5f6568', [-80, 0, -20], [180, 42])),
      large(ground('#66764f', [-80, 0, 21], [180, 60])),
      ...[-2, 9, 14.4].flatMap((z) =>
        PLACES.map((x) => stripe('#c6c8c4', [x + 1.4, 0, z - 2.5], [x + 1.4, 0, z + 2.5], 0.1)),
      ),
    ],
    things: [
      ...parked(-2, Math.PI),
      ...parked(9, 0),
      ...parked(14.4, Math.PI),
      ...LAMPS.map((x) => streetLamp([x, 0, 11.7], Math.PI)),
      ...many(22, (index) => tree([-40 + index * 4.4, 0, 25 + dice(index) * 5], 1 + dice(index + 30) * 0.5)),
      house([14, 0, 46], [34, 12], dice),
    ],
  }),
  acts: [
    drive({ vehicle: 'car', speed: 4.5 }, [-22, 0, 3.6], [30, 0, 3.6]),
    walk({ who: 'visitor' }, [-12.5, 0, 4.5], [16, 0, 3], [22.5, 0, 4]),
    together(
      drive({ vehicle: 'car', speed: 4.5 }, [34, 0, 3.6], [-17, 0, 3.6]),
      later(4, walk({ who: 'visitor' }, [32, 0, 2], [5, 0, 2.2], [-12.5, 0, 2])),
    ),
    drive({ vehicle: 'van', speed: 4 }, [34, 0, 3.6], [8, 0, 3.6], 6, [-17, 0, 3.6]),
  ],
};
