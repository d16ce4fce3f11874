import { type ROI, ROI_SCALING_MAX, ROI_SCALING_MIN } from '@brinmoor/renderer';
import { clamp } from 'es-toolkit';
import type { ChosenRoi } from '../../types/LiveCamera';

/** In pixels of the window. */
export type Point = { readonly x: number; readonly y: number };
type Area = Pick<DOMRectReadOnly, 'left' | 'top' | 'width' | 'height'>;

export type Pinch = {
  /** How many times as far apart the fingers are as at the start. */
  scale: number;
  /** The middle between the fingers, at the start and now. */
  from: Point;
  to: Point;
};

/** The nearest region in whole numbers that lies inside the picture and is neither too small nor too large. */
export function normalizeRoi({ left, top, width, height }: ROI): ROI {
  const size = { width: toSide(width), height: toSide(height) };
  return {
    left: Math.floor(clamp(left, 0, ROI_SCALING_MAX - size.width)),
    top: Math.floor(clamp(top, 0, ROI_SCALING_MAX - size.height)),
    ...size,
  };
}

const toSide = (length: number) => Math.floor(clamp(length, ROI_SCALING_MIN, ROI_SCALING_MAX));

/** What a pinch over an area makes of the region that was shown at its start: what lies under the fingers stays there. */
export function pinchRoi(start: ROI, { scale, from, to }: Pinch, area: Area): ROI {
  // Limited before the place is worked out, or the picture would slip away at the smallest region.
  const side = clamp(start.width / scale, ROI_SCALING_MIN, ROI_SCALING_MAX);
  const held = { x: (from.x - area.left) / area.width, y: (from.y - area.top) / area.height };
  const now = { x: (to.x - area.left) / area.width, y: (to.y - area.top) / area.height };
  return normalizeRoi({
    left: start.left + held.x * start.width - now.x * side,
    top: start.top + held.y * start.height - now.y * side,
    width: side,
    height: side,
  });
}

/** What a finger that moves by some pixels makes of the region that was shown at its start. */
export const panRoi = (start: ROI, by: Point, area: Area): ROI =>
  normalizeRoi({
    ...start,
    left: start.left - (by.x * start.width) / area.width,
    top: start.top - (by.y * start.height) / area.height,
  });

/** What the same pinch would have made of the whole picture in a panel of another shape, where the bars are others. */
export function fitRoi({ panelShape, pictureShape, ...roi }: ChosenRoi, otherShape: number): ROI {
  const [before, now] = [shareOf(pictureShape, panelShape), shareOf(pictureShape, otherShape)];
  if (Math.abs(before.width / now.width - 1) + Math.abs(before.height / now.height - 1) < 0.01) return roi;
  const move = (start: number, length: number, scale: number) =>
    Math.round((start + length / 2 - ROI_SCALING_MAX / 2) * scale + ROI_SCALING_MAX / 2 - length / 2);
  return normalizeRoi({
    ...roi,
    left: move(roi.left, roi.width, now.width / before.width),
    top: move(roi.top, roi.height, now.height / before.height),
  });
}

/** How much of a panel's sides its picture takes up. */
const shareOf = (pictureShape: number, panelShape: number) => ({
  width: Math.min(1, pictureShape / panelShape),
  height: Math.min(1, panelShape / pictureShape),
});
