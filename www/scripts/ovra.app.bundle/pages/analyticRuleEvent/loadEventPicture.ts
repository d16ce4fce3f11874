import { StreamFailure } from '@brinmoor/renderer';
import { delay } from 'es-toolkit';
import { loadStill } from '../../libs/video/loadStill';

/** How it stands with the picture that was recorded at the time of an event. */
export type EventPicture =
  | { state: 'loading' }
  | { state: 'ready'; frame: ImageBitmap }
  /** Missing: nothing is recorded at that time, or nothing any more. */
  | { state: 'missing' | 'failed' };

const NOT_FOUND = 404;

/** Milliseconds. The picture is as large as its camera makes it, and may come to a phone on the road. */
const TIMEOUT = 30_000;

/** Milliseconds before the second attempt. Each further one waits twice as long, up to the other number. */
const BACKOFF_DELAY_START = 1000;
const MAX_BACKOFF_DELAY = 15_000;

/**
 * Loads the picture of an event; whoever gets it closes it. The recorder may still be busy with it, so it is asked for
 * again until the deadline, and then once more.
 *
 * @param getUrl is called for each attempt, since the recorder may have been logged in to anew
 * @param deadline in milliseconds since 1970
 */
export async function loadEventPicture(
  getUrl: () => string,
  deadline: number,
  signal: AbortSignal,
): Promise<EventPicture> {
  let wait: number | undefined;
  for (;;) {
    const picture = await ask(getUrl, signal);
    wait = getBackoffDelay(wait, deadline);
    if (picture.state === 'ready' || wait === undefined) return picture;
    await delay(wait, { signal });
  }
}

async function ask(getUrl: () => string, signal: AbortSignal): Promise<EventPicture> {
  try {
    const frame = await loadStill(() => ({ url: getUrl(), isInCloud: false }), signal, TIMEOUT);
    return frame ? { state: 'ready', frame } : { state: 'missing' };
  } catch (failure) {
    signal.throwIfAborted();
    const isMissing = failure instanceof StreamFailure && failure.status === NOT_FOUND;
    return { state: isMissing ? 'missing' : 'failed' };
  }
}

/** How long to wait for the next attempt, in milliseconds; nothing once the last one is over. */
export function getBackoffDelay(last: number | undefined, deadline: number): number | undefined {
  const left = deadline - Date.now();
  if (left <= 0) return undefined;
  return Math.min(last === undefined ? BACKOFF_DELAY_START : last * 2, MAX_BACKOFF_DELAY, left);
}
