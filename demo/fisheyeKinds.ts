import type { Size } from './frameNumbers';
import type { Aim, Rectangle, Sight } from './pictures/Picture';

/**
 * How a view straightens a round picture. Its rectangle lies on the picture as if that were unrolled: around the room
 * from left to right, which begins again at the right edge, and from the horizon down.
 */
export type FisheyeKind = {
  /** Of its pictures, in pixels: there is no more to be seen. */
  readonly size: Size;
  /** The parts of the round picture's width and height that a view shows at most. */
  readonly largest: Size;
  /** Degrees from the horizon to the upper and to the lower edge of the unrolled picture. */
  readonly edges: readonly [upper: number, lower: number];
  /** Degrees from where a view looks to the middle of its rectangle. */
  readonly aside: number;
  see(look: Look): Sight;
};

/** Where a view looks, and how many degrees it shows. */
type Look = {
  readonly aim: Aim;
  readonly across: number;
  readonly down: number;
  readonly isTurning: boolean;
};

export const fisheyeKinds: Readonly<Record<string, FisheyeKind | undefined>> = {
  dewarp: {
    size: { width: 1920, height: 1080 },
    largest: { width: 1 / 4, height: 0.65 },
    edges: [0, 90],
    aside: 0,
    see: ({ aim, isTurning }) => ({ kind: 'aimed', aim, isTurning }),
  },
  panorama: {
    size: { width: 1920, height: 384 },
    largest: { width: 1, height: 1 },
    edges: [3, 75],
    aside: 0,
    see: ({ aim, across, down }) => ({ kind: 'unrolled', strips: [{ ...aim, across, down }] }),
  },
  /** Two halves of the room above each other. The view looks where the upper one does. */
  dualView: {
    size: { width: 1280, height: 720 },
    largest: { width: 1, height: 1 },
    edges: [3, 60],
    aside: 90,
    see: ({ aim: { pan, tilt }, across, down }) => ({
      kind: 'unrolled',
      strips: [pan, pan + 180].map((heading) => ({ pan: heading, tilt, across: across / 2, down })),
    }),
  },
};

/** What a view shows of its rectangle. */
export function sightOf(
  kind: FisheyeKind,
  { x, y, width, height }: Rectangle,
  whole: Size,
  isTurning: boolean,
): Sight {
  const [upper, lower] = kind.edges;
  const [across, down] = [(width / whole.width) * 360, (height / whole.height) * (lower - upper)];
  const aim = {
    pan: ((x + width / 2) / whole.width) * 360 - 180 - kind.aside,
    tilt: -upper - ((y + height / 2) / whole.height) * (lower - upper),
    zoom: (kind.largest.width * whole.width) / width,
  };
  return kind.see({ aim, across, down, isTurning });
}

/** The rectangle with which a view looks at something. */
export function rectangleFor(kind: FisheyeKind, { pan, tilt, zoom }: Aim, whole: Size): Rectangle {
  const [upper, lower] = kind.edges;
  const width = (kind.largest.width * whole.width) / zoom;
  const height = (kind.largest.height * whole.height) / zoom;
  return {
    x: ((pan + kind.aside + 180) / 360) * whole.width - width / 2,
    y: ((-tilt - upper) / (lower - upper)) * whole.height - height / 2,
    width,
    height,
  };
}
