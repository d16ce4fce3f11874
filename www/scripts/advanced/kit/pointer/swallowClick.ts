/**
 * Keeps the click that the browser makes of a press from everybody, since the press has had its effect already.
 * @param isReleased whether the pointer has just been released; else the click comes with its release
 */
export function swallowClick(isReleased: boolean): void {
  const over = new AbortController();
  const options = { capture: true, signal: over.signal };
  const onClick = (event: MouseEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  // A click comes in the same task as the release.
  const endSoon = () => setTimeout(() => over.abort());
  addEventListener('click', onClick, options);
  if (isReleased) return void endSoon();
  addEventListener('pointerup', endSoon, options);
  addEventListener('pointercancel', endSoon, options);
}
