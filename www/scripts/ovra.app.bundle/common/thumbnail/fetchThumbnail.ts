import { readPicture, request } from '@brinmoor/renderer';
import { untilAtRest } from './untilAtRest';

/** Milliseconds after which a picture that doesn't come leaves its turn to the next one. */
const PATIENCE = 10_000;

/** Pixels of the largest size that there is. Should a web service send a whole frame, it would fill the cache. */
const MOST_PIXELS = 200;

/**
 * Fetches a small picture as a data URL. What is scrolled past is never asked for. It is tried twice, and rejects when
 * no picture comes or the asking is given up.
 *
 * @param place where the picture will be shown
 */
export async function fetchThumbnail(
  address: string,
  place: Element,
  asking: AbortController,
): Promise<string | undefined> {
  const { signal } = asking;
  await untilAtRest(place, signal);
  const fetchPicture = () =>
    request(address, { timeout: PATIENCE, signal }, async (response) => shrink(await readPicture(response)));
  return fetchPicture().catch(fetchPicture);
}

function shrink(picture: ImageBitmap | undefined): string {
  if (!picture) throw new Error('There is no picture for now.');
  const scale = Math.min(1, MOST_PIXELS / Math.max(picture.width, picture.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(picture.width * scale);
  canvas.height = Math.ceil(picture.height * scale);
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  return canvas.toDataURL();
}
