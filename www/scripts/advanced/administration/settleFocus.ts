/** Where the keyboard goes on: the row that is chosen in a list, what begins something new, or else the first field. */
const places = ['[aria-selected=true]', 'button.new', 'input, select, button'];

/**
 * Gives the focus back that a form has lost as it was locked or drawn anew: a button can be disabled by what it has done. Where
 * the user has put it meanwhile, it stays.
 * @param former what had the focus before
 */
export function settleFocus(container: HTMLElement, former?: Element | null): void {
  const { activeElement, body } = document;
  if (activeElement && activeElement !== body && !activeElement.matches(':disabled')) return;
  const found = places.flatMap((selector) => [...container.querySelectorAll(selector)]);
  for (const place of [former, ...found]) {
    if (!(place instanceof HTMLElement) || place === body || place.matches(':disabled')) continue;
    place.focus({ preventScroll: true });
    if (document.activeElement === place) return;
  }
}
