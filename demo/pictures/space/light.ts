import { grayOf, lit, mixed, type Tint, tintOf } from './color';
import { dot, length, minus, type Point, times, unit } from './points';
import type { Finish } from './solids';

export type Lamp = {
  readonly at: Point;
  readonly tint: Tint;
  /** Metres at which half of the light is left. */
  readonly reach: number;
};

export const lampsAt = (lamp: Omit<Lamp, 'at'>, ...places: readonly Point[]): Lamp[] =>
  places.map((at) => ({ ...lamp, at }));

export type Light = {
  /** What comes from all sides. */
  readonly ambient: Tint;
  /** The sun, or the ceiling lights of a room: throws the shadows. */
  readonly sun: { readonly from: Point; readonly tint: Tint };
  readonly lamps: readonly Lamp[];
  /** What far things fade into. */
  readonly haze: {
    readonly color: Tint;
    /** Metres at which half of a colour is left. */
    readonly reach: number;
  };
  readonly zenith: Tint;
  /** 0 by day to 1 at night. */
  readonly darkness: number;
  /** Seen by the camera's own invisible light, without colours. */
  readonly isInfrared: boolean;
};

const added = (light: Tint, more: Tint, strength: number): Tint => [
  light[0] + more[0] * strength,
  light[1] + more[1] * strength,
  light[2] + more[2] * strength,
];

/** How much a surface shines by itself, from 0 to 1. */
export function glowOf({ glow }: Finish, { darkness }: Light): number {
  if (!glow) return 0;
  return glow === 'always' ? 1 : glow === 'night' ? darkness : 1 - darkness;
}

/** The colour in which the eye sees a surface at some place. */
export function shade(
  surface: { readonly color: string; readonly finish: Finish },
  at: Point,
  normal: Point,
  eye: Point,
  light: Light,
): Tint {
  const color = tintOf(surface.color);
  let received = added(
    times(light.ambient, 0.82 + 0.18 * normal[1] + 0.05 * normal[0]),
    light.sun.tint,
    Math.max(0, dot(normal, light.sun.from)),
  );
  for (const lamp of light.lamps) {
    const way = minus(lamp.at, at);
    const facing = 0.35 + 0.65 * Math.max(0, dot(normal, unit(way)));
    received = added(received, lamp.tint, facing / (1 + (length(way) / lamp.reach) ** 2));
  }
  const glow = glowOf(surface.finish, light);
  const haze = (1 - 0.5 ** (length(minus(at, eye)) / light.haze.reach)) * (1 - 0.8 * glow);
  // Behind a window it is as dark as outside, however bright the room is.
  const reflected = surface.finish.glow === 'day' ? times(received, 0.15) : received;
  const seen = mixed(mixed(lit(color, reflected), color, glow), light.haze.color, haze);
  return light.isInfrared ? grayOf(seen) : seen;
}
