import { takeTurn } from '@brinmoor/renderer';
import { endingWith } from '@brinmoor/renderer/endingWith';
import { imageIsValid } from './VideoUtils';

/** Milliseconds after which a picture that doesn't come leaves its turn to the next one, unless its owner is more patient. */
const FRAME_REQUEST_TIMEOUT = 10 * 1000;

const NO_CONTENT = 204;

/** Where a single picture of a recording lies. */
export type StillAddress = {
  url: string;
  /** The cloud knows its user by a cookie. Recorders get none but those of the page's own origin. */
  isInCloud: boolean;
};

/** The picture can't be had, and the web service says so by an HTTP status. */
export class PictureRefusal extends Error {
  constructor(readonly status: number) {
    super(`No picture: ${status}`);
  }
}

/**
 * Loads a single picture of a recording; whoever gets it closes it. There is none where nothing is recorded. It rejects
 * when the picture can't be had in time, and when the signal gives it up.
 *
 * @param find is called once more when the turn has come, so that it can name the picture that is wanted by then
 */
export async function loadStill(
  find: () => StillAddress | undefined,
  signal: AbortSignal,
  timeout = FRAME_REQUEST_TIMEOUT,
): Promise<ImageBitmap | undefined> {
  for (;;) {
    const expected = find();
    if (!expected) return undefined;
    const endTurn = await takeTurn(expected.url, signal);
    try {
      signal.throwIfAborted(); // the turn may have come from one that was given up in the same moment
      const still = find();
      if (!still) return undefined;
      if (hostOf(still) === hostOf(expected)) return await fetchStill(still, signal, timeout);
    } finally {
      endTurn();
    }
  }
}

const hostOf = ({ url }: StillAddress): string => new URL(url).host;

async function fetchStill({ url, isInCloud }: StillAddress, signal: AbortSignal, timeout: number) {
  const request = endingWith(signal);
  const timer = setTimeout(() => request.abort(), timeout);
  try {
    const response = await fetch(url, {
      cache: 'no-store',
      credentials: isInCloud ? 'include' : 'same-origin',
      signal: request.signal,
    });
    if (response.status === NO_CONTENT) return undefined;
    if (!response.ok) throw new PictureRefusal(response.status);
    const picture = await createImageBitmap(await response.blob()); // rejects what is none
    if (!signal.aborted && imageIsValid(picture)) return picture;
    picture.close();
    signal.throwIfAborted();
    return undefined;
  } finally {
    clearTimeout(timer);
    request.abort(); // frees the connection of a reply that nobody reads
  }
}
