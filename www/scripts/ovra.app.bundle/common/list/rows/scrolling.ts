import type { Virtualizer } from '@tanstack/react-virtual';

/**
 * The element whose scrolling a list follows: the nearest one around it that scrolls, itself included. The root of the
 * document stands for the window.
 */
export function getScrollParent(element: HTMLElement): HTMLElement {
  const { body, documentElement } = document;
  const isOutermost = element === body || element.parentElement === null;
  if (isOutermost) return documentElement;
  const { overflowY } = getComputedStyle(element);
  return overflowY === 'scroll' || overflowY === 'auto' ? element : getScrollParent(element.parentElement);
}

const isWindow = (scroller: Element) => scroller === document.documentElement;

/** How far below the beginning of what scrolls an element lies, however far that is scrolled now. */
export function getPlaceIn(scroller: Element, element: Element): number {
  const { top } = element.getBoundingClientRect();
  if (isWindow(scroller)) return top + scroller.scrollTop;
  return top - scroller.getBoundingClientRect().top - scroller.clientTop + scroller.scrollTop;
}

/** The events of the window's own scrolling arrive at the document. */
export function listenToScrolling(scroller: Element, onScroll: () => void): () => void {
  const target = isWindow(scroller) ? document : scroller;
  target.addEventListener('scroll', onScroll, { passive: true });
  return () => target.removeEventListener('scroll', onScroll);
}

/** Milliseconds without a scroll event after which a list has come to rest. */
const REST = 150;

/** Tells the place of a scroll area at every step, and once more when it has come to rest. */
export function followScrolling(
  { scrollElement: scroller }: Virtualizer<Element, HTMLElement, string>,
  report: (offset: number, isScrolling: boolean) => void,
): (() => void) | undefined {
  if (!scroller) return;
  let timer: ReturnType<typeof setTimeout>;
  const stopListening = listenToScrolling(scroller, () => {
    const { scrollTop } = scroller;
    clearTimeout(timer);
    timer = setTimeout(() => report(scrollTop, false), REST); // hidden by then, it would seem to be at its beginning
    report(scrollTop, true);
  });
  return () => {
    clearTimeout(timer);
    stopListening();
  };
}
