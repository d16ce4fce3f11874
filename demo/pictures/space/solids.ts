import { cross, dot, middle, minus, type Point, plus, times, unit } from './points';

export type Finish = {
  /** Gives light itself: always, only by day (a window) or only at night (a street lamp). */
  readonly glow?: 'always' | 'day' | 'night';
  /** Width in metres of the shine around a face that gives light. */
  readonly halo?: number;
  /** Large, so that the light changes over it. */
  readonly isLarge?: boolean;
  /** 0 (clear) to 1. Light with an opacity can only be seen while it shines. */
  readonly opacity?: number;
  /** Goes on and off, each number in its own rhythm. */
  readonly blink?: number;
};

export type Face = {
  readonly points: readonly Point[];
  /** Away from the solid that the face closes, or from the ground or wall that it covers. */
  readonly normal: Point;
  readonly color: string;
  readonly finish: Finish;
};

/** Two opposite corners of an upright box. */
export type Box = { readonly low: Point; readonly high: Point };

/** A convex body and the box that it fits into. */
export type Solid = Box & { readonly corners: readonly Point[]; readonly faces: readonly Face[] };

const PLAIN: Finish = {};

export function face(color: string, points: readonly Point[], finish = PLAIN): Face {
  let normal: Point = [0, 0, 0];
  points.forEach((point, index) => {
    normal = plus(normal, cross(point, points[(index + 1) % points.length] ?? point));
  });
  return { points, normal: unit(normal), color, finish };
}

export function boxAround(points: readonly Point[]): Box {
  const edge = (pick: (...values: number[]) => number): Point => [
    pick(...points.map(([x]) => x)),
    pick(...points.map(([, y]) => y)),
    pick(...points.map(([, , z]) => z)),
  ];
  return { low: edge(Math.min), high: edge(Math.max) };
}

/** Joins two outlines that have equally many corners, such as the floor and the roof of a box. */
function prism(color: string, from: readonly Point[], to: readonly Point[], finish = PLAIN): Solid {
  const corners = [...from, ...to];
  const center = middle(corners);
  const sides = from.map((point, index) => {
    const next = (index + 1) % from.length;
    return face(color, [point, from[next] ?? point, to[next] ?? point, to[index] ?? point], finish);
  });
  const faces = [face(color, from, finish), face(color, to, finish), ...sides].map((side) =>
    dot(side.normal, minus(middle(side.points), center)) < 0
      ? { ...side, normal: times(side.normal, -1) }
      : side,
  );
  return { ...boxAround(corners), corners, faces };
}

/** A flat rectangle with its middle `at` a point. */
const rectangle = ([x, y, z]: Point, width: number, depth: number): Point[] => [
  [x - width / 2, y, z - depth / 2],
  [x + width / 2, y, z - depth / 2],
  [x + width / 2, y, z + depth / 2],
  [x - width / 2, y, z + depth / 2],
];

type BlockOptions = Finish & {
  /** Size of the top against the foot: across, and along. */
  readonly top?: readonly [across: number, along: number];
  /** How far the top is moved along z. */
  readonly lean?: number;
};

/** A box that stands with the middle of its foot `at` a point. */
export function block(
  color: string,
  at: Point,
  [width, height, depth]: Point,
  { top: [across, along] = [1, 1], lean = 0, ...finish }: BlockOptions = {},
): Solid {
  const above = plus(at, [0, height, lean]);
  return prism(color, rectangle(at, width, depth), rectangle(above, width * across, depth * along), finish);
}

/** An upright bar between two points: a leg, an arm, a pole that leans. */
export function bar(color: string, from: Point, to: Point, width: number, depth = width): Solid {
  return prism(color, rectangle(from, width, depth), rectangle(to, width, depth));
}

/** One face that can only be seen from the side of its normal. */
export const flat = (only: Face): Solid => ({
  ...boxAround(only.points),
  corners: only.points,
  faces: [only],
});

const SIDES = { front: 0, right: 0.5, back: 1, left: 1.5 } as const;

/** A flat upright rectangle that can only be seen from one side: a lamp, a number plate, a window. */
export function plate(
  color: string,
  middle: Point,
  [width, height]: readonly [number, number],
  side: keyof typeof SIDES,
  finish = PLAIN,
): Solid {
  const angle = SIDES[side] * Math.PI;
  const across: Point = [(Math.cos(angle) * width) / 2, 0, (-Math.sin(angle) * width) / 2];
  const up: Point = [0, height / 2, 0];
  const [left, right] = [minus(middle, across), plus(middle, across)];
  return flat(face(color, [minus(left, up), minus(right, up), plus(right, up), plus(left, up)], finish));
}

const CIRCLE = Array.from({ length: 10 }, (_, index) => (index / 10) * 2 * Math.PI);

/** A wheel, a pipe or a tree: round, from one point to another, with one radius or one for each end. */
export function tube(
  color: string,
  from: Point,
  to: Point,
  radius: number | readonly [number, number],
  finish = PLAIN,
): Solid {
  const axis = unit(minus(to, from));
  const across = unit(cross(axis, Math.abs(axis[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0]));
  const up = cross(across, axis);
  const ring = (center: Point, size: number) =>
    CIRCLE.map((angle) =>
      plus(center, plus(times(across, Math.cos(angle) * size), times(up, Math.sin(angle) * size))),
    );
  const [start, end] = typeof radius === 'number' ? [radius, radius] : radius;
  return prism(color, ring(from, start), ring(to, end), finish);
}
