/** Milliseconds after which no click follows a release: where a double tap would zoom the page, the browser waits for it. */
const CLICK_DELAY = 350;

/** Calls once a press is over, and with it the click that the browser makes of it, and whatever that has changed. */
export function afterPress(onOver: () => void): void {
  const over = new AbortController();
  const options = { capture: true, signal: over.signal };
  const end = () => {
    if (over.signal.aborted) return;
    over.abort();
    onOver();
  };
  addEventListener('click', () => setTimeout(end), options);
  addEventListener('pointerup', () => setTimeout(end, CLICK_DELAY), options);
  addEventListener('pointercancel', end, options);
}
