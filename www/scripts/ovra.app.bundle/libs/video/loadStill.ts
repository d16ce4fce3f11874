import { readPicture, request } from '@brinmoor/renderer';

/** Milliseconds after which a picture that doesn't come leaves its turn to the next one, unless its owner is more patient. */
const FRAME_REQUEST_TIMEOUT = 10 * 1000;

/** Where a single picture of a recording lies. */
export type StillAddress = {
  url: string;
  /** The cloud knows its user by a cookie. Recorders get none but those of the page's own origin. */
  isInCloud: boolean;
};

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
    let isElsewhere = false;
    const getAddress = () => {
      const still = find();
      isElsewhere = still !== undefined && hostOf(still) !== hostOf(expected);
      return isElsewhere ? undefined : still?.url;
    };
    const options = { timeout, signal, getAddress, withCredentials: expected.isInCloud };
    const picture = await request(expected.url, options, readPicture);
    if (isElsewhere) continue;
    if (signal.aborted) picture?.close();
    signal.throwIfAborted();
    return picture;
  }
}

const hostOf = ({ url }: StillAddress): string => new URL(url).host;
