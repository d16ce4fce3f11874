/*
 * Makes an act of a vehicle on a route. The route is worked out once; each call of `show` asks it
 * for a pose and builds the vehicle anew from the dice, so the same dice give the same vehicle in
 * every picture.
 */
import { type Dice, pick } from '../dice';
import { beam, car } from '../props/car';
import { forklift, van } from '../props/vehicles';
import type { Solid } from '../space/solids';
import { thing } from '../space/things';
import type { Act } from './Act';
import { Route, type Stops } from './Route';
import { outfitOf } from './walk';

export const PAINTS = ['#dfe2e2', '#8d949a', '#33383f', '#48688f', '#9c3530', '#cfc7b4', '#5f7466'] as const;

const VEHICLES = {
  car: (dice) => car(pick(dice, 1, PAINTS)),
  van: (dice) => van(pick(dice, 1, ['#e3e5e3', '#d9b23c', '#5b7f9c'])),
  // The driver's outfit uses throws up to 6, so throw 7 is independent of it; it is below 0.6
  // about six times in ten.
  forklift: (dice) => forklift(outfitOf('worker', dice), dice(7) < 0.6),
} satisfies Record<string, (dice: Dice) => Solid[]>;

type DriveOptions = {
  readonly vehicle: keyof typeof VEHICLES;
  /** Metres a second. */
  readonly speed?: number;
};

/** Metres between the axles. */
const AXLES = 2.6;

/** A vehicle that drives along a route and stops in its pauses. */
export function drive({ vehicle, speed = 4 }: DriveOptions, ...stops: Stops): Act {
  const route = new Route(stops, speed);
  return {
    lasts: route.lasts,
    show(seconds, dice) {
      // The pose comes from two points on the route 1.3 m behind and ahead of the middle, so the
      // vehicle turns gradually at a corner.
      const { at, turn } = route.poseAt(seconds, AXLES);
      return [beam(at, turn), thing(VEHICLES[vehicle](dice), at, turn)];
    },
  };
}
