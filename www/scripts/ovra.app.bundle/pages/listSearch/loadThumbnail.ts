import { untilAtRest } from '../../common/thumbnail/untilAtRest';
import type { ListSearchEntry } from '../../libs/search/ListSearchEntry';
import { loadStill } from '../../libs/video/loadStill';
import SearchStore from '../../stores/SearchStore';
import { AudioDevice } from '../../types/AudioDevice';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';

/** Of the box that a thumbnail fits into, in pixels of the style sheet. */
export const THUMBNAIL_WIDTH = 64;
export const THUMBNAIL_HEIGHT = 64;

/** From 1 to 10, the best: so small a picture is short in any quality. */
const THUMBNAIL_QUALITY = 10;

/** How many pixels of the picture lie on one of the style sheet. With more, nobody sees a difference in a row. */
export const getSharpness = (): number => Math.min(2, Math.ceil(devicePixelRatio));

/**
 * Loads a picture from the middle of an event, scaled down to fit. There is none of sound, nor where nothing was
 * recorded.
 *
 * @param place where it will be shown
 * @param leaving gives it up unless it is on its way already, since then it is worth keeping
 */
export async function loadThumbnail(
  { instance, start, end }: ListSearchEntry,
  place: Element,
  leaving: AbortSignal,
): Promise<HTMLCanvasElement | undefined> {
  if (instance instanceof AudioDevice) return undefined;
  const middle = new Date(Math.floor((start.getTime() + end.getTime()) / 2));
  const sharpness = getSharpness();
  const [width, height] = [THUMBNAIL_WIDTH * sharpness, THUMBNAIL_HEIGHT * sharpness];
  const find = () => {
    if (leaving.aborted) return undefined;
    const url = SearchStore.getUrlForFrameAtTime(instance, middle, width, height, THUMBNAIL_QUALITY);
    return url ? { url, isInCloud: instance.sourceType === CameraSourceTypes.cloudArchive } : undefined;
  };
  await untilAtRest(place, leaving);
  const still = await loadStill(find, new AbortController().signal);
  if (!still) return undefined;

  const scale = Math.min(1, width / still.width, height / still.height);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(still.width * scale));
  canvas.height = Math.max(1, Math.round(still.height * scale));
  canvas.getContext('2d')?.drawImage(still, 0, 0, canvas.width, canvas.height);
  still.close();
  return canvas;
}
