/** Focuses the last element in a box that Tab can reach, or the box itself. */
export function focusLast(box: HTMLElement): void {
  for (const element of [...box.querySelectorAll<HTMLElement>('*')].toReversed()) {
    if (element.tabIndex < 0) continue;
    element.focus();
    if (document.activeElement === element) return; // what is hidden or switched off takes no focus
  }
  box.focus();
}
