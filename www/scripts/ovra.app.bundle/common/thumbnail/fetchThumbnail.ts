import { readPicture, request } from '@brinmoor/renderer';
import { shrink } from './shrink';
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
    request(address, { timeout: PATIENCE, signal }, async (response) => {
      const picture = await readPicture(response);
      if (!picture) throw new Error('There is no picture for now.');
      return shrink(picture, MOST_PIXELS);
    });
  return fetchPicture().catch(fetchPicture);
}
