/**
 * Keeps the click that the browser makes of a press from everybody, since the press has had its effect already.
 * @param isReleased whether the pointer has just been released; else it is still down, and the click comes with its release
 */
export function swallowClick(isReleased: boolean): void {
  const over = new AbortController();
  const options = { capture: true, signal: over.signal };
  const end = () => over.abort();
  // A click comes in the same task as the release.
  const endSoon = () => setTimeout(end);
  const onClick = (event: MouseEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('click', onClick, options);
  if (isReleased) endSoon();
  else addEventListener('pointerup', endSoon, options);
  addEventListener('pointercancel', end, options);
  addEventListener('pointerdown', end, options); // the release was somewhere else
}
