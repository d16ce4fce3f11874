import { followPress, listPressed } from './presses';

/** Milliseconds after which no click follows a release: where a double tap would zoom the page, the browser waits for it. */
const CLICK_DELAY = 350;

/** Calls once a press is over, and with it the click that the browser makes of it, and whatever that has changed. */
export function afterPress(down: PointerEvent | KeyboardEvent, onOver: () => void): void {
  const waitForClick = () => {
    const waiting = new AbortController();
    const finish = () => {
      if (waiting.signal.aborted) return;
      waiting.abort();
      onOver();
    };
    addEventListener('click', () => setTimeout(finish), { capture: true, signal: waiting.signal });
    setTimeout(finish, CLICK_DELAY);
  };
  followPress(down, { onEnd: (release) => (release ? waitForClick() : onOver()) });
}

/**
 * Resolves as soon as nothing is pressed any more, since what comes by itself must neither move anything under a finger nor take
 * the focus from a key that is held. Gives nothing where there is nothing to wait for.
 */
export function untilReleased(): Promise<void> | undefined {
  const pressed = listPressed();
  if (pressed.length === 0) return undefined;
  const ends = pressed.map((down) => new Promise<void>((resolve) => afterPress(down, resolve)));
  return Promise.all(ends).then(untilReleased);
}
