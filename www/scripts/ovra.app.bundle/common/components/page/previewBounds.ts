import { getPageVideoContentSize } from '../../../libs/video/VideoUtils';

/** In pixels. */
export type Size = { width: number; height: number };

const PORTRAIT_PREVIEW_MAX_HEIGHT_RATIO = 0.35;
const LANDSCAPE_PREVIEW_MAX_WIDTH_RATIO = 0.5;

// Assumed of a camera whose recorder doesn't tell its resolution.
const DEFAULT_WIDTH = 150;
const DEFAULT_HEIGHT = 100;

/** No phone held across is narrower, and none held upright is as wide. */
const LANDSCAPE_MIN_WIDTH = 480;

/** A square counts as landscape, but a narrow page stays upright when a soft keyboard takes most of its height. */
export const isPortrait = ({ width, height }: Size): boolean => height > width || width < LANDSCAPE_MIN_WIDTH;

/**
 * The largest size that a preview may have in the room of a page: above the rest of it, or beside.
 *
 * @param isShared whether several cameras may share it. An upright tablet has more room for them, a phone doesn't.
 */
export function getPreviewBounds(room: Size, isUpright: boolean, isShared = false): Size {
  const { width, height } = room;
  if (!isUpright) return { width: width * LANDSCAPE_PREVIEW_MAX_WIDTH_RATIO, height };
  if (isShared && width >= LANDSCAPE_MIN_WIDTH) return getPageVideoContentSize(room);
  return { width, height: height * PORTRAIT_PREVIEW_MAX_HEIGHT_RATIO };
}

/** The largest size within the bounds that has the proportions of the camera's picture. */
export function getVideoDimensions(bounds: Size, resolution: { [Side in keyof Size]: number | null }): Size {
  const width = resolution.width || DEFAULT_WIDTH;
  const height = resolution.height || DEFAULT_HEIGHT;
  const scale = Math.min(bounds.width / width, bounds.height / height);
  return { width: width * scale, height: height * scale };
}
