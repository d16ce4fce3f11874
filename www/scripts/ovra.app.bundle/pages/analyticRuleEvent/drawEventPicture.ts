import {
  calculateResolutionCoords,
  calculateZoomValues,
  type Outline,
  toPixels,
} from '../../libs/AnalyticUtils';

/** What a rule has detected, and the colour in which it marks it. */
export type BoundingBox = {
  outline: Outline;
  /** As style sheets write it; without it, the canvas has its own. */
  color?: string;
};

/** The width of a mark, as a share of the picture's longer side. */
const LINE_WIDTH = 0.005;

/** Draws a picture into a canvas, which takes on its size: all of it, or the part with an object as large as it can be. */
export function drawEventPicture(
  canvas: HTMLCanvasElement,
  frame: ImageBitmap,
  box: BoundingBox | undefined,
  isZoomed: boolean,
): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const { width, height } = frame;
  Object.assign(canvas, { width, height }); // also clears it
  if (box && isZoomed) {
    const from = calculateResolutionCoords(box.outline, frame);
    const to = calculateZoomValues(from, frame);
    context.drawImage(frame, from.x, from.y, from.width, from.height, to.x, to.y, to.width, to.height);
  } else {
    context.drawImage(frame, 0, 0);
    if (box) drawOutline(context, frame, box);
  }
}

function drawOutline(context: CanvasRenderingContext2D, frame: ImageBitmap, { outline, color }: BoundingBox) {
  const lineWidth = Math.max(frame.width, frame.height) * LINE_WIDTH;
  const path = new Path2D();
  for (const point of outline) path.lineTo(...toPixels(point, frame));
  // A dark edge, so that the mark is seen on a picture of any colour.
  Object.assign(context, { lineWidth: lineWidth * 2, lineJoin: 'round', strokeStyle: 'rgba(0, 0, 0, 0.5)' });
  context.stroke(path);
  Object.assign(context, { lineWidth, strokeStyle: color ?? getComputedStyle(context.canvas).color });
  context.stroke(path);
}
