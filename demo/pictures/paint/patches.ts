import type { SKRSContext2D } from '@napi-rs/canvas';
import { css, grayOf, tintOf } from '../space/color';
import type { Lens } from '../space/Lens';
import { glowOf, type Light, shade } from '../space/light';
import { backToFront } from '../space/order';
import type { Outline } from '../space/outline';
import { dot, middle, minus, type Point, plus, times, unit } from '../space/points';
import type { Face, Finish } from '../space/solids';
import { type Thing, turned } from '../space/things';
import { trace } from './trace';

/** The shine around a lamp: from one colour in its middle to another at its edge. */
type Halo = {
  readonly x: number;
  readonly y: number;
  readonly radius: number;
  readonly colors: readonly [string, string];
};

/** A face as it lies on the picture. */
export type Patch = {
  readonly outline: Outline;
  readonly color: string;
  readonly finish: Finish;
  readonly halo?: Halo;
};

/** The normal of a surface on the side from which it is seen. */
export const towards = (eye: Point, { normal, points }: Face): Point =>
  dot(normal, minus(middle(points), eye)) > 0 ? times(normal, -1) : normal;

function haloOf(
  { finish, color }: Face,
  center: Point,
  normal: Point,
  lens: Lens,
  light: Light,
): Halo | undefined {
  // Only the side that faces the camera shines; without this a lamp's halo would be painted once for each side.
  const glow = glowOf(finish, light) * Math.max(0, dot(normal, unit(minus(lens.eye, center))));
  const [x, y] = lens.project([center]);
  if (!finish.halo || glow === 0 || x === undefined || y === undefined) return undefined;
  const tint = light.isInfrared ? grayOf(tintOf(color)) : tintOf(color);
  const radius = (lens.sizeAt(center) * finish.halo) / 2;
  return { x, y, radius, colors: [css(tint, 0.5 * glow), css(tint, 0)] };
}

function patchOf(face: Face, points: readonly Point[], normal: Point, lens: Lens, light: Light): Patch[] {
  const outline = lens.project(points);
  if (outline.length === 0) return [];
  const center = middle(points);
  const { opacity, glow } = face.finish;
  const visible = opacity === undefined ? 1 : opacity * (glow ? glowOf(face.finish, light) : 1);
  const color = css(shade(face, center, normal, lens.eye, light), visible);
  return [{ outline, color, finish: face.finish, halo: haloOf(face, center, normal, lens, light) }];
}

/** A marking, a shutter or the like on the ground or on a wall. */
export const patchesOfSurface = (face: Face, lens: Lens, light: Light): Patch[] =>
  patchOf(face, face.points, towards(lens.eye, face), lens, light);

/** The faces of a thing that the eye can see, in the order in which to paint them. */
export function patchesOfThing({ solids, at, turn }: Thing, lens: Lens, light: Light): Patch[] {
  const eye = turned(minus(lens.eye, at), -turn);
  const toScene = (point: Point) => plus(turned(point, turn), at);
  return backToFront(solids, eye).flatMap(({ faces }) =>
    faces
      .filter((face) => dot(face.normal, minus(middle(face.points), eye)) < 0)
      .flatMap((face) => patchOf(face, face.points.map(toScene), turned(face.normal, turn), lens, light)),
  );
}

export function fillPatch(context: SKRSContext2D, { outline, color, finish }: Patch): void {
  context.beginPath();
  trace(context, outline);
  context.fillStyle = color;
  context.fill();
  if (finish.opacity !== undefined) return;
  // Covers the thin line that would show where two faces meet.
  context.strokeStyle = color;
  context.lineWidth = 0.5;
  context.stroke();
}

export function fillHalo(context: SKRSContext2D, { x, y, radius, colors }: Halo): void {
  const gradient = context.createRadialGradient(x, y, 0, x, y, radius);
  gradient.addColorStop(0, colors[0]);
  gradient.addColorStop(1, colors[1]);
  context.fillStyle = gradient;
  context.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
}
