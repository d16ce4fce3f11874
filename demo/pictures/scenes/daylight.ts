import { mixed, type Tint, tintOf } from '../space/color';
import type { Lamp, Light } from '../space/light';
import { type Point, times, unit } from '../space/points';

const DAWN = 6;
const DUSK = 19;

/** Hours that it takes to become day or night. */
const TWILIGHT = 1.5;

/** 0 by day to 1 at night, in steps of 20 minutes: a backdrop is painted only once for each. */
function darknessAt(clock: Date): number {
  const hour = clock.getHours() + Math.floor(clock.getMinutes() / 20) / 3;
  const light = Math.min((hour - DAWN) / TWILIGHT, (DUSK + TWILIGHT - hour) / TWILIGHT);
  return 1 - Math.max(0, Math.min(1, light));
}

/** Where the sun stands: it goes from one side to the other, and never so low that shadows cover everything. */
function sunAt(clock: Date): Point {
  const way = ((clock.getHours() - DAWN) / (DUSK + TWILIGHT - DAWN)) * Math.PI;
  return unit([-Math.cos(way), 0.5 + Math.sin(way), -0.6]);
}

type OutdoorOptions = {
  /** Street lamps and the like, on when it is dark. */
  readonly lamps?: readonly Lamp[];
  /** The camera turns to its own invisible light at night. */
  readonly hasInfrared?: boolean;
};

const DAY = { zenith: tintOf('#87a3b8'), haze: tintOf('#c3ced5') };
const NIGHT = { zenith: tintOf('#0b1018'), haze: tintOf('#1a212b') };
const INFRARED: Tint = [6, 7, 7];
const RED_SKY = tintOf('#c99a7c');

export function outdoors(clock: Date, { lamps = [], hasInfrared = false }: OutdoorOptions = {}): Light {
  const darkness = darknessAt(clock);
  const isInfrared = hasInfrared && darkness > 0.85;
  const redness = 0.6 * (1 - Math.abs(2 * darkness - 1));
  return {
    ambient: mixed([0.74, 0.77, 0.82], isInfrared ? [0.16, 0.16, 0.16] : [0.16, 0.19, 0.26], darkness),
    sun: {
      from: darkness === 1 ? unit([-0.2, 1, -0.2]) : sunAt(clock),
      tint: mixed([0.6, 0.56, 0.48], [0.02, 0.02, 0.03], darkness),
    },
    lamps: darkness === 0 ? [] : lamps.map((lamp) => ({ ...lamp, tint: times(lamp.tint, darkness) })),
    haze: {
      color: isInfrared ? INFRARED : mixed(mixed(DAY.haze, NIGHT.haze, darkness), RED_SKY, redness),
      reach: isInfrared ? 45 : 90,
    },
    zenith: isInfrared ? INFRARED : mixed(DAY.zenith, NIGHT.zenith, darkness),
    darkness,
    isInfrared,
  };
}

type IndoorOptions = {
  readonly ambient: Tint;
  readonly lamps: readonly Lamp[];
  readonly haze: Light['haze'];
  /** For rooms from which one can look outside. */
  readonly clock?: Date;
};

/** A room whose lamps are always on. */
export function indoors({ ambient, lamps, haze, clock }: IndoorOptions): Light {
  return {
    ambient,
    sun: { from: unit([0.08, 1, -0.06]), tint: times(ambient, 0.25) },
    lamps,
    haze,
    zenith: haze.color,
    darkness: clock ? darknessAt(clock) : 0,
    isInfrared: false,
  };
}
