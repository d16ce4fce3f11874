import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { getPlaceIn, getScrollParent } from './scrolling';

/** Where a list lies. Places are in pixels, from the beginning of what scrolls. */
export type ListArea = {
  /** What scrolls the list. */
  readonly scroller: HTMLElement;
  /** How much of the list can be seen at once, in pixels. */
  readonly height: number;
  /** Where the list begins: with what stands above its rows. */
  readonly top: number;
  /** Where the first row begins. */
  readonly start: number;
};

/**
 * Finds what scrolls a list, and follows how much of it can be seen, and the list's place in there while something above it
 * changes its height. On a page that is hidden there is nothing to find yet.
 */
export function useListArea(
  list: RefObject<HTMLElement | null>,
  firstRow: RefObject<HTMLElement | null>,
): ListArea | undefined {
  const [area, setArea] = useState<ListArea>();
  useLayoutEffect(() => {
    const [outer, inner] = [list.current, firstRow.current];
    if (!outer || !inner) return;
    const scroller = getScrollParent(outer);
    // Some browsers hold still what is on the screen, others don't. A list sees to it in all of them, and alone.
    scroller.style.overflowAnchor = 'none';
    const measure = () => ({
      scroller,
      height: scroller.clientHeight,
      top: getPlaceIn(scroller, outer),
      start: getPlaceIn(scroller, inner),
    });
    let known = isHidden(scroller) ? undefined : measure();
    // Rows take longest of all, so those of a page come in a task of their own. A menu must have its size when it opens.
    if (outer.closest('main')) queueMicrotask(() => setArea(known));
    else setArea(known);

    const stopWatching = watchAbove(inner, scroller, () => {
      if (isHidden(scroller)) return;
      const before = known;
      const now = measure();
      const moved = now.start - (before?.start ?? Number.NEGATIVE_INFINITY);
      const isInPlace = Math.abs(moved) < 1; // but for a fraction of a pixel, which scrolling leaves
      if (isInPlace && now.height === before?.height) return;
      known = now;
      if (!before) return setArea(now); // shown for the first time
      const isBeginningSeen = scroller.scrollTop <= before.start;
      flushSync(() => setArea(now));
      if (!isInPlace && !isBeginningSeen) scroller.scrollTop += moved;
    });
    return () => {
      stopWatching();
      scroller.style.overflowAnchor = '';
    };
  }, [list, firstRow]);
  return area;
}

/** Something without height is not hidden: it may wait for its rows. */
const isHidden = (element: Element) => element.getClientRects().length === 0;

/**
 * Calls back whenever something that stands before an element within another has come, gone or changed its size, and
 * when the other one has.
 */
function watchAbove(element: Element, ancestor: Element, onChange: () => void): () => void {
  const sizes = new ResizeObserver(onChange);
  const changes = new MutationObserver(() => observe());
  function observe() {
    sizes.observe(ancestor);
    for (let inner = element; inner !== ancestor && inner.parentElement; inner = inner.parentElement) {
      changes.observe(inner.parentElement, { childList: true });
      let before = inner.previousElementSibling;
      for (; before; before = before.previousElementSibling) sizes.observe(before);
    }
  }
  observe();
  return () => {
    sizes.disconnect();
    changes.disconnect();
  };
}
