import { minus, type Point, plus, times, unit } from './points';
import { type Face, type Finish, face } from './solids';

type Size = readonly [length: number, other: number];

const sheet = (color: string, corner: Point, side: Point, other: Point, finish?: Finish): Face =>
  face(color, [corner, plus(corner, side), plus(corner, plus(side, other)), plus(corner, other)], finish);

/** A level rectangle: ground, a ceiling, or a marking. `at` is the corner with the least x and z. */
export const ground = (color: string, at: Point, [width, depth]: Size, finish?: Finish): Face =>
  sheet(color, at, [width, 0, 0], [0, 0, depth], finish);

/** An upright rectangle along x, or something on such a wall. `at` is its lower corner with the least x. */
export const wall = (color: string, at: Point, [width, height]: Size, finish?: Finish): Face =>
  sheet(color, at, [width, 0, 0], [0, height, 0], finish);

/** An upright rectangle along z. `at` is its lower corner with the least z. */
export const sideWall = (color: string, at: Point, [depth, height]: Size, finish?: Finish): Face =>
  sheet(color, at, [0, 0, depth], [0, height, 0], finish);

/** Lets light, haze and dark corners run softly over a surface. */
export const large = (surface: Face): Face => ({ ...surface, finish: { ...surface.finish, isLarge: true } });

/** A line painted on the ground. */
export function stripe(color: string, from: Point, to: Point, width: number, finish?: Finish): Face {
  const [x, , z] = times(unit(minus(to, from)), width / 2);
  const aside: Point = [z, 0, -x];
  return face(color, [plus(from, aside), plus(to, aside), minus(to, aside), minus(from, aside)], finish);
}

const SEAM: Finish = { opacity: 0.16 };

/** A dark line between tiles or slabs on the ground. */
export const joint = (from: Point, to: Point): Face => stripe('#000000', from, to, 0.025, SEAM);

/** The same on a wall along x. */
export const course = (at: Point, width: number): Face => wall('#000000', at, [width, 0.025], SEAM);

/** A window in a wall along x: dark by day, and at night with light behind it if somebody is there. */
export const windowAt = (at: Point, size: Size, isLit = true): Face[] => [
  wall('#5c7280', at, size),
  ...(isLit ? [wall('#f3dfa9', at, size, { glow: 'night', opacity: 1 })] : []),
];
