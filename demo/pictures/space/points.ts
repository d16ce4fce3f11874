/** A place in metres: x to the right, y up, z away from the camera in most scenes. */
export type Point = readonly [x: number, y: number, z: number];

export const plus = (a: Point, b: Point): Point => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];

export const minus = (a: Point, b: Point): Point => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];

export const times = (a: Point, factor: number): Point => [a[0] * factor, a[1] * factor, a[2] * factor];

export const dot = (a: Point, b: Point): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];

export const cross = (a: Point, b: Point): Point => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];

export const length = (a: Point): number => Math.sqrt(dot(a, a));

export const unit = (a: Point): Point => times(a, 1 / (length(a) || 1));

/** The point at `share` (0 to 1) of the way from one point to another. */
export const between = (a: Point, b: Point, share: number): Point => plus(a, times(minus(b, a), share));

export function middle(points: readonly Point[]): Point {
  return times(points.reduce(plus, [0, 0, 0]), 1 / points.length);
}
