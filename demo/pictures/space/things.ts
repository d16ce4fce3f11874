import { type Point, plus } from './points';
import { type Box, boxAround, type Face, type Solid } from './solids';

/** Something that stands or moves in a scene: solids built around the origin, facing along z, and their place. */
export type Thing = Box & {
  readonly solids: readonly Solid[];
  readonly at: Point;
  /** 0 faces along z, a quarter of a circle along x. */
  readonly turn: number;
  readonly hasShadow: boolean;
  /** What one sees of the room behind a door: a thing that is beyond it can only be seen there. */
  readonly doorway?: Face;
};

type ThingOptions = Partial<Pick<Thing, 'hasShadow' | 'doorway'>>;

/** From the directions of a thing to those of its scene. */
export function turned([x, y, z]: Point, turn: number): Point {
  const [sine, cosine] = [Math.sin(turn), Math.cos(turn)];
  return [x * cosine + z * sine, y, z * cosine - x * sine];
}

export function thing(
  solids: readonly Solid[],
  at: Point = [0, 0, 0],
  turn = 0,
  options: ThingOptions = {},
): Thing {
  const corners = solids.flatMap((solid) => solid.corners.map((corner) => plus(turned(corner, turn), at)));
  return { solids, at, turn, hasShadow: true, ...options, ...boxAround(corners) };
}

/** The same thing in several places. */
export const copies = (solids: readonly Solid[], ...places: readonly Point[]): Thing[] =>
  places.map((at) => thing(solids, at));
