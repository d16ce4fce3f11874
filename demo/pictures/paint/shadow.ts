import type { Lens } from '../space/Lens';
import type { Outline } from '../space/outline';
import type { Point } from '../space/points';
import { type Thing, turned } from '../space/things';

type Flat = readonly [x: number, z: number];

const isLeftTurn = (a: Flat, b: Flat, c: Flat) =>
  (b[0] - a[0]) * (c[1] - a[1]) > (b[1] - a[1]) * (c[0] - a[0]);

/** The outline that a rubber band around the points would take. */
function bandAround(points: readonly Flat[]): Flat[] {
  const sorted = points.toSorted((a, b) => a[0] - b[0] || a[1] - b[1]);
  const half = (ordered: readonly Flat[]) => {
    const kept: Flat[] = [];
    for (const point of ordered) {
      while (kept.length > 1) {
        const [a, b] = kept.slice(-2);
        if (!a || !b || isLeftTurn(a, b, point)) break;
        kept.pop();
      }
      kept.push(point);
    }
    return kept.slice(0, -1);
  };
  return [...half(sorted), ...half(sorted.toReversed())];
}

/** Where a thing keeps the light from the ground on which it stands. */
export function shadowOf({ solids, at, turn }: Thing, from: Point, lens: Lens): Outline[] {
  const [dx, dz] = [from[0] / from[1], from[2] / from[1]];
  return solids.flatMap(({ corners, faces }) => {
    // Lamps, windows and other flat parts lie on solids that throw the same shadow.
    if (faces.length === 1) return [];
    const ground = corners.map((corner): Flat => {
      const [x, y, z] = turned(corner, turn);
      return [at[0] + x - dx * y, at[2] + z - dz * y];
    });
    const outline = lens.project(bandAround(ground).map(([x, z]): Point => [x, at[1], z]));
    return outline.length > 0 ? [outline] : [];
  });
}
