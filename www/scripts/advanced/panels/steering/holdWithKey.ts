import { followPress } from '@brinmoor/presses';
import type { Hold } from './Hold';

/** Lets a hold last for as long as its key is down, and no other one. */
export function holdWithKey(down: KeyboardEvent, hold: Hold): void {
  const { signal } = hold;
  followPress(down, { onEnd: () => hold.end(), signal });
  addEventListener('keydown', ({ code }) => code !== down.code && hold.end(), { capture: true, signal });
}
