import { range } from 'es-toolkit';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import type { Camera } from '../../types/Camera';

/** As many rows are loaded before those on the screen, and as many after. */
export const LOAD_IN_ADVANCE_COUNT = 3;

/** What most cameras send, for one that doesn't tell. */
const USUAL_SHAPE = { width: 16, height: 9 };

/**
 * As high as the camera's picture is where some share the width of the window; on a phone that is turned, as high as it
 * was in portrait.
 */
export function getPictureHeight(
  camera: Camera | undefined,
  window: { width: number; height: number },
  sharing: number,
): number {
  const { width, height } = camera?.resolution() ?? {};
  const shape = width && height ? { width, height } : USUAL_SHAPE;
  const across = DeviceUtils.hasPhoneDimensions() ? Math.min(window.width, window.height) : window.width;
  return (shape.height * across) / shape.width / sharing;
}

/**
 * The rows that are on the screen, also those that only touch its lower edge.
 * @param heights of all rows
 * @param from where the first row begins
 * @param offset how far the list has been scrolled
 * @param viewHeight how much of it is seen
 */
export function findRowsOnScreen(
  heights: readonly number[],
  from: number,
  offset: number,
  viewHeight: number,
): readonly number[] {
  let bottom = from;
  return heights.flatMap((height, row) => {
    const top = bottom;
    bottom += height;
    return bottom > offset && top <= offset + viewHeight ? row : [];
  });
}

/** Those on the screen, and some before and after them. */
export function findRowsToLoad(onScreen: readonly number[], count: number): readonly number[] {
  const [first, last] = [onScreen[0], onScreen.at(-1)];
  if (first === undefined || last === undefined) return [];
  return range(Math.max(0, first - LOAD_IN_ADVANCE_COUNT), Math.min(count, last + LOAD_IN_ADVANCE_COUNT + 1));
}
