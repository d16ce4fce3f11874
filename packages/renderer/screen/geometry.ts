import { type ROI, ROI_SCALING_MAX } from '../ROI';

/** In pixels. */
export type Size = { readonly width: number; readonly height: number };

/** What is known of a camera's own size. */
export type OwnSize = { readonly width?: number | null; readonly height?: number | null };

export const sizeOf = ({ width, height }: OwnSize): Size | undefined =>
  width && height ? { width, height } : undefined;

/** Whether a camera's picture has more pixels than another one, as far as both are known. */
export function isLarger(one: OwnSize, other: OwnSize): boolean {
  const [size, otherSize] = [sizeOf(one), sizeOf(other)];
  return !!size && !!otherSize && size.width * size.height > otherSize.width * otherSize.height;
}

/** Of analogue cameras that are recorded with every second line left out: any of these heights with any of these widths. */
const DIMENSIONS_2CIF = { height: [240, 288], width: [640, 704, 720] };

export const dimensions2Cif = (height: number, width: number): boolean =>
  DIMENSIONS_2CIF.height.includes(height) && DIMENSIONS_2CIF.width.includes(width);

/** Whether a picture is the other one made smaller, but for rounding. */
const isScaledFrom = (picture: Size, own: Size): boolean =>
  Math.abs((picture.width * own.height) / own.width - picture.height) < 2;

/**
 * How many times its height a picture is drawn. Once the web service has made a picture smaller, only the camera's own
 * size tells whether lines are missing.
 */
export function stretchOf(picture: Size, own: Size = picture): number {
  const { height, width } = isScaledFrom(picture, own) ? own : picture;
  return dimensions2Cif(height, width) ? 2 : 1;
}

/** The largest size of a shape that fits a room, but no larger than the shape itself. */
export function shrinkToFit({ width, height }: Size, room: Size): Size {
  const scale = Math.min(1, room.width / width, room.height / height);
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}

export const zoomOf = ({ width, height }: ROI): number =>
  ROI_SCALING_MAX / Math.max(1, Math.min(width, height));

/** The CSS transform, from the upper left corner, that enlarges a region of a box to the whole box. */
export function transformOf({ left, top, width, height }: ROI): string | undefined {
  if (left === 0 && top === 0 && width === ROI_SCALING_MAX && height === ROI_SCALING_MAX) return undefined;
  const scale = (side: number) => ROI_SCALING_MAX / Math.max(1, side);
  const shift = (offset: number) => `${(-100 * offset) / ROI_SCALING_MAX}%`;
  return `scale(${scale(width)}, ${scale(height)}) translate(${shift(left)}, ${shift(top)})`;
}
