/** A place in a picture: both axes run from 0 to 10000, whatever the picture's size. */
export type OutlinePoint = readonly [x: number, y: number];

/** The corners of what an analytic rule has detected, the first one again at the end. */
export type Outline = readonly OutlinePoint[];

type Size = { width: number; height: number };
type Region = Size & { x: number; y: number };

const OUTLINE_SIDE = 10_000;

/** No analytics draw finer ones, so a longer one is no outline. */
const MAX_POINTS = 1000;

/** What is shown around an object, as a share of its own size. */
const BOUNDING_BOX_PADDING = 0.5;

/** The outer ring of a polygon in well-known text. */
export function readOutline(text: string): Outline | undefined {
  const ring = /^\s*POLYGON\s*\(\s*\(([^()]*)\)/i.exec(text)?.[1];
  const points = ring?.split(',', MAX_POINTS + 1).map(readPoint) ?? [];
  const outline = points.filter((point) => point !== undefined);
  const isWhole = outline.length > 0 && outline.length === points.length;
  return isWhole && outline.length <= MAX_POINTS ? outline : undefined;
}

function readPoint(text: string): OutlinePoint | undefined {
  const [x, y] = text.trim().split(/\s+/).map(Number.parseFloat);
  return Number.isFinite(x) && Number.isFinite(y) ? [x ?? 0, y ?? 0] : undefined;
}

export const toPixels = ([x, y]: OutlinePoint, { width, height }: Size): OutlinePoint => [
  (x / OUTLINE_SIDE) * width,
  (y / OUTLINE_SIDE) * height,
];

/** The part of a frame that shows an object with something of what lies around it, in pixels. */
export function calculateResolutionCoords(outline: Outline, frame: Size): Region {
  const corners = outline.map((point) => toPixels(point, frame));
  const [across, down] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
  const [left, top] = [Math.min(frame.width, ...across), Math.min(frame.height, ...down)];
  const [width, height] = [Math.max(0, ...across) - left, Math.max(0, ...down) - top];
  const x = Math.max(left - (width * BOUNDING_BOX_PADDING) / 2, 0);
  const y = Math.max(top - (height * BOUNDING_BOX_PADDING) / 2, 0);
  return {
    x,
    y,
    width: Math.min(width * (1 + BOUNDING_BOX_PADDING), frame.width - x),
    height: Math.min(height * (1 + BOUNDING_BOX_PADDING), frame.height - y),
  };
}

/** Where a part of a frame is drawn to fill the frame as far as its proportions allow, in pixels. */
export function calculateZoomValues(part: Size, frame: Size): Region {
  const scale = Math.min(frame.width / part.width, frame.height / part.height);
  const [width, height] = [part.width * scale, part.height * scale];
  return { x: (frame.width - width) / 2, y: (frame.height - height) / 2, width, height };
}
