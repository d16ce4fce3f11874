import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import type { Lens } from '../space/Lens';
import { type Light, shade } from '../space/light';
import { areaOf } from '../space/outline';
import { dot, minus, type Point, plus, times } from '../space/points';
import type { Face } from '../space/solids';
import { towards } from './patches';
import { within } from './trace';

/** Points across the picture at which the light is measured; between them it is blended. */
const COLUMNS = 80;

/** Metres beyond which everything looks the same. */
const FAR = 400;

/** Metres from another expanse at which half of the darkness of the corner is left. */
const CORNER = 0.8;

/** Where a ray from the eye meets the plane of an expanse. */
function meet({ points, normal }: Face, eye: Point, ray: Point): Point {
  const distance = dot(minus(points[0] ?? eye, eye), normal) / (dot(ray, normal) || 1e-9);
  return plus(eye, times(ray, distance > 0 ? Math.min(distance, FAR) : FAR));
}

/** How much light gets into the corners that an expanse makes with others, 0 to 1. */
function opennessAt(place: Point, face: Face, others: readonly Face[]): number {
  return others.reduce((open, other) => {
    const isParallel = Math.abs(dot(other.normal, face.normal)) > 0.9;
    const distance = Math.abs(dot(minus(place, other.points[0] ?? place), other.normal));
    return isParallel ? open : open * (1 - 0.28 * 0.5 ** (distance / CORNER));
  }, 1);
}

/** Paints ground, a wall or a ceiling, with light that changes softly over it. */
export function paintExpanse(
  context: SKRSContext2D,
  face: Face,
  surfaces: readonly Face[],
  lens: Lens,
  light: Light,
): void {
  const outline = lens.project(face.points);
  if (outline.length === 0) return;
  const others = surfaces.filter((other) => other.finish.isLarge);
  const normal = towards(lens.eye, face);
  const step = lens.width / COLUMNS;
  const { left, top, right, bottom } = areaOf([outline]);
  // One point more on each side, since the edge of the picture is blended too.
  const [firstColumn, firstRow] = [
    Math.floor(Math.max(0, left) / step) - 1,
    Math.floor(Math.max(0, top) / step) - 1,
  ];
  const columns = Math.ceil(Math.min(lens.width, right) / step) + 1 - firstColumn;
  const rows = Math.ceil(Math.min(lens.height, bottom) / step) + 1 - firstRow;
  const coarse = createCanvas(columns, rows);
  const pixels = coarse.getContext('2d').createImageData(columns, rows);
  for (let index = 0; index < columns * rows; index++) {
    const x = (firstColumn + (index % columns) + 0.5) * step;
    const y = (firstRow + Math.floor(index / columns) + 0.5) * step;
    const place = meet(face, lens.eye, lens.rayAt(x, y));
    const [red, green, blue] = times(
      shade(face, place, normal, lens.eye, light),
      opennessAt(place, face, others),
    );
    pixels.data.set([red, green, blue, 255], index * 4);
  }
  coarse.getContext('2d').putImageData(pixels, 0, 0);
  within(context, outline, () =>
    context.drawImage(coarse, firstColumn * step, firstRow * step, columns * step, rows * step),
  );
}
