import type { Hold } from './Hold';

/** Lets a hold last for as long as its key is down, and no other one: with some, its release is never told. */
export function holdWithKey({ code }: KeyboardEvent, hold: Hold): void {
  const { signal } = hold;
  addEventListener('keyup', (event) => event.code === code && hold.end(), { capture: true, signal });
  addEventListener('keydown', (event) => event.code !== code && hold.end(), { capture: true, signal });
}
