import type { Layout } from '../../api-v2/video/Layout';
import type { Dimensions } from '../core/records';

type Size = { width: number; height: number };

/** Of one cell of a layout that doesn't say it. */
const ASPECT_RATIO = 4 / 3;

/**
 * Fits a layout into the room that the page has for it, in pixels. Where the frame rate would lie over the panels, the room
 * ends above it.
 * @returns the width of the whole layout, and the place of each panel in it
 */
export function placePanels(
  { width: columns, height: rows, slots, aspectRatio = ASPECT_RATIO }: Layout,
  room: Size,
  frameRate: Size,
): { width: number; panels: Dimensions[] } {
  const isWide = room.width / columns / aspectRatio > room.height / rows;
  const width = isWide ? (room.height / rows) * aspectRatio * columns : room.width;
  const isCovered = (room.width - width) / 2 < frameRate.width;
  const taken = isCovered ? frameRate.height + rows : 0;
  const height = (isWide ? room.height : (room.width / columns / aspectRatio) * rows) - taken;

  const cell = { width: Math.round(width / columns), height: Math.round(height / rows) };
  const top = (room.height - taken - Math.round(height)) / 2;
  const panels = slots.map((slot) => ({
    height: slot.height * cell.height,
    width: slot.width * cell.width,
    top: top + slot.top * cell.height,
    left: slot.left * cell.width,
  }));
  return { width: Math.round(width), panels };
}
