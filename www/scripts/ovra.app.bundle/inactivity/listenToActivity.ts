import { listenToDeviceActivity } from '../host/deviceActivity';

/** A screen reader presses nothing: it only clicks. */
const PRESSES = ['pointerdown', 'pointerup', 'mousedown', 'touchstart', 'touchmove', 'wheel', 'click'];

/** Tells of everything that shows the user to be there, until the returned function is called. */
export function listenToActivity(onActivity: (event: Event) => void): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  // Captured, since widgets keep events to themselves; passive, so that scrolling never waits.
  const watch = { capture: true, passive: true, signal };

  // Browsers also report a resting mouse when the page changes under it.
  let [x, y] = [Number.NaN, Number.NaN];
  const onMove = (event: MouseEvent) => {
    if (event.clientX === x && event.clientY === y) return;
    x = event.clientX;
    y = event.clientY;
    onActivity(event);
  };

  for (const type of PRESSES) window.addEventListener(type, onActivity, watch);
  for (const type of ['pointermove', 'mousemove'] as const) window.addEventListener(type, onMove, watch);
  for (const type of ['keydown', 'keyup'])
    window.addEventListener(type, onActivity, { capture: true, signal });
  // Without capture, which would also hear every video element whose picture changes its size.
  for (const type of ['resize', 'orientationchange']) window.addEventListener(type, onActivity, { signal });
  listenToDeviceActivity(onActivity, signal);
  return () => listening.abort();
}
