import { PATIENCE, pauseAfter, request } from '@brinmoor/renderer/parts';
import { subscribe } from '../../core/bus';

/** So many attempts come at once. Those after them wait, and the user is told. */
const ATTEMPTS = 3;

type Options = {
  /** Is asked anew for each attempt, since a log-in may change it. */
  getAddress: () => string;
  /** Comes when the attempts at once have failed. */
  onFailure: () => void;
  signal: AbortSignal;
};

/** Fetches a picture, however long that takes. Gives nothing only when nobody wants it any more. */
export async function fetchPicture({
  getAddress,
  onFailure,
  signal,
}: Options): Promise<ImageBitmap | undefined> {
  for (let failures = 0; !signal.aborted; ) {
    try {
      const picture = await tryOnce(new URL(getAddress(), document.baseURI).href, signal);
      if (!signal.aborted) return picture;
      picture?.close();
    } catch {
      if (signal.aborted) break; // the panel has gone on to something else, of which nothing has failed
      failures += 1;
      if (failures === ATTEMPTS) onFailure();
      if (failures >= ATTEMPTS) await waitForBetterTimes(pauseAfter(failures - ATTEMPTS), signal);
    }
  }
  return undefined;
}

async function tryOnce(address: string, signal: AbortSignal): Promise<ImageBitmap | undefined> {
  const file = await request(address, { timeout: PATIENCE.silence, signal }, (reply) => reply.blob());
  return file && createImageBitmap(file);
}

/** Ends early when the network has returned, or when a system that has come up lists its maps, whose ids are others then. */
function waitForBetterTimes(pause: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const over = new AbortController();
    const end = () => {
      clearTimeout(timer);
      over.abort();
      resolve();
    };
    const timer = setTimeout(end, pause);
    addEventListener('online', end, { signal: over.signal });
    subscribe('serverMapsLoaded', end, over.signal);
    signal.addEventListener('abort', end, { signal: over.signal });
  });
}
