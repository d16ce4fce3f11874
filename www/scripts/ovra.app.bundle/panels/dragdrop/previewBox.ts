import type { Point } from '../../libs/video/zoomRoi';

export type Size = { width: number; height: number };

/** The size in which a panel is shown while it is dragged: its own, or smaller in the same shape. */
export function getPreviewSize({ width, height }: Size, max: Partial<Size> = {}): Size {
  const scale = Math.min(1, (max.height ?? height) / height, (max.width ?? width) / width);
  return { width: width * scale, height: height * scale };
}

/** Where its upper left corner lies, so that the pointer is in the middle. */
export const getPreviewPlace = (pointer: Point, { width, height }: Size): Point => ({
  x: pointer.x - Math.round(width / 2),
  y: pointer.y - Math.floor(height / 2),
});
