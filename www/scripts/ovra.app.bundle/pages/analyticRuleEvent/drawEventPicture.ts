import {
  calculateResolutionCoords,
  calculateZoomValues,
  type Outline,
  toPixels,
} from '../../libs/AnalyticUtils';
import { frameRenderDimensions } from '../../libs/video/VideoUtils';

/** What a rule has detected, and the colour in which it marks it. */
export type BoundingBox = {
  outline: Outline;
  /** As style sheets write it; without it, the canvas has its own. */
  color?: string;
};

/** The width of a mark, as a share of the picture's longer side. */
const LINE_WIDTH = 0.005;

/**
 * Draws a picture into a canvas, which takes on the size at which it is to be seen: all of it, or the part with an object as
 * large as it can be.
 */
export function drawEventPicture(
  canvas: HTMLCanvasElement,
  frame: ImageBitmap,
  box: BoundingBox | undefined,
  isZoomed: boolean,
): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const size = frameRenderDimensions(frame);
  Object.assign(canvas, size); // also clears it
  if (box && isZoomed) {
    const from = calculateResolutionCoords(box.outline, size);
    const to = calculateZoomValues(from, size);
    const stretch = size.height / frame.height;
    const [y, height] = [from.y / stretch, from.height / stretch];
    context.drawImage(frame, from.x, y, from.width, height, to.x, to.y, to.width, to.height);
  } else {
    context.drawImage(frame, 0, 0, size.width, size.height);
    if (box) drawOutline(context, size, box);
  }
}

function drawOutline(
  context: CanvasRenderingContext2D,
  size: { width: number; height: number },
  { outline, color }: BoundingBox,
) {
  const lineWidth = Math.max(size.width, size.height) * LINE_WIDTH;
  const path = new Path2D();
  for (const point of outline) path.lineTo(...toPixels(point, size));
  // A dark edge, so that the mark is seen on a picture of any colour.
  Object.assign(context, { lineWidth: lineWidth * 2, lineJoin: 'round', strokeStyle: 'rgba(0, 0, 0, 0.5)' });
  context.stroke(path);
  Object.assign(context, { lineWidth, strokeStyle: color ?? getComputedStyle(context.canvas).color });
  context.stroke(path);
}
