import { shrink } from '../../common/thumbnail/shrink';
import { untilAtRest } from '../../common/thumbnail/untilAtRest';
import type { ListSearchEntry } from '../../libs/search/ListSearchEntry';
import { loadStill } from '../../libs/video/loadStill';
import { findStill } from '../../stores/aggregators/searchStills';
import { isCamera } from '../../types/SearchItem';

/** Of the longer side, in pixels of the style sheet. */
const THUMBNAIL_SIZE = 64;

/** From 1 to 10, the best: so small a picture is short in any quality. */
const THUMBNAIL_QUALITY = 10;

/** How many pixels of the screen on one of the style sheet count. With more, nobody sees a difference in a row. */
const SHARPEST = 2;

/**
 * Loads a picture from the middle of an event as a data URL. There is none of sound, nor where nothing was recorded.
 *
 * @param place where it will be shown
 * @param leaving gives it up unless it is on its way already, since then it is worth keeping
 */
export async function loadThumbnail(
  { instance, start, end }: ListSearchEntry,
  place: Element,
  leaving: AbortSignal,
): Promise<string | undefined> {
  if (!isCamera(instance)) return undefined;
  const middle = new Date(Math.floor((start.getTime() + end.getTime()) / 2));
  const sharpness = Math.min(SHARPEST, Math.ceil(devicePixelRatio));
  const pixels = THUMBNAIL_SIZE * sharpness;
  const size = { width: pixels, height: pixels, quality: THUMBNAIL_QUALITY };
  const find = () => (leaving.aborted ? undefined : findStill(instance, middle, size));
  await untilAtRest(place, leaving);
  const still = await loadStill(find, new AbortController().signal);
  return still && shrink(still, pixels);
}
