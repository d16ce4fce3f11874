/** A newer way to move an element, which keeps its focus. */
type Movable = Element & { moveBefore?: (element: Element, next: Element | null) => void };

/** Puts elements into their parent in the given order, and moves no more of them than that takes. */
export function placeInOrder(parent: Movable, elements: readonly HTMLElement[]): void {
  let next = parent.firstElementChild;
  for (const element of elements) {
    // The one that stands here has gone further down: it is put there when its turn comes.
    if (next !== element && next?.nextElementSibling === element) next = element;
    if (next === element) next = element.nextElementSibling;
    else move(parent, element, next);
  }
}

function move(parent: Movable, element: HTMLElement, next: Element | null): void {
  if (element.parentElement === parent && parent.moveBefore) {
    parent.moveBefore(element, next);
    return;
  }
  const focused = element.contains(document.activeElement) ? document.activeElement : null;
  parent.insertBefore(element, next);
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
}
