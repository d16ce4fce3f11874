import { untilAtRest } from '../../common/thumbnail/untilAtRest';
import type { ListSearchEntry } from '../../libs/search/ListSearchEntry';
import { loadStill } from '../../libs/video/loadStill';
import { findStill } from '../../stores/aggregators/searchStills';
import { isCamera } from '../../types/SearchItem';

/** In pixels of the style sheet. */
const THUMBNAIL_WIDTH = 64;
const THUMBNAIL_HEIGHT = 64;

/** From 1 to 10, the best: so small a picture is short in any quality. */
const THUMBNAIL_QUALITY = 10;

/** How many pixels of the screen on one of the style sheet count. With more, nobody sees a difference in a row. */
const SHARPEST = 2;

/**
 * Loads a picture from the middle of an event, in the middle of a canvas and scaled down to fit. There is none of sound,
 * nor where nothing was recorded.
 *
 * @param place where it will be shown
 * @param leaving gives it up unless it is on its way already, since then it is worth keeping
 */
export async function loadThumbnail(
  { instance, start, end }: ListSearchEntry,
  place: Element,
  leaving: AbortSignal,
): Promise<HTMLCanvasElement | undefined> {
  if (!isCamera(instance)) return undefined;
  const middle = new Date(Math.floor((start.getTime() + end.getTime()) / 2));
  const sharpness = Math.min(SHARPEST, Math.ceil(devicePixelRatio));
  const [width, height] = [THUMBNAIL_WIDTH * sharpness, THUMBNAIL_HEIGHT * sharpness];
  const size = { width, height, quality: THUMBNAIL_QUALITY };
  const find = () => (leaving.aborted ? undefined : findStill(instance, middle, size));
  await untilAtRest(place, leaving);
  const still = await loadStill(find, new AbortController().signal);
  if (!still) return undefined;

  const scale = Math.min(1, width / still.width, height / still.height);
  const [drawnWidth, drawnHeight] = [still.width * scale, still.height * scale];
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const [left, top] = [(width - drawnWidth) / 2, (height - drawnHeight) / 2];
  canvas.getContext('2d')?.drawImage(still, left, top, drawnWidth, drawnHeight);
  still.close();
  return canvas;
}
