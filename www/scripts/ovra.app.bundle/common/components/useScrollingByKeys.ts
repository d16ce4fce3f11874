import { type RefObject, useLayoutEffect, useState } from 'react';

/** What the Tab key stops at. */
export const TAB_STOPS =
  ':is(a[href], button, input, select, textarea, [tabindex]):not(:disabled, [tabindex="-1"])';

/**
 * Whether an area must take the focus itself to be scrolled by keys: it is too small for its content, and nothing in
 * there takes the focus. WebKit doesn't see to that by itself.
 */
export function useScrollingByKeys(
  areaRef: RefObject<HTMLElement | null>,
  contentRef: RefObject<HTMLElement | null>,
): boolean {
  const [isTabStop, setIsTabStop] = useState(false);
  useLayoutEffect(() => {
    const [area, content] = [areaRef.current, contentRef.current];
    if (!area || !content) return;
    // The cheap question comes first: a long list of buttons is never measured.
    const check = () => setIsTabStop(!content.querySelector(TAB_STOPS) && overflows(area));
    const sizes = new ResizeObserver(check);
    sizes.observe(area);
    // Content that fills the area keeps its size, however far it overflows.
    const changes = new MutationObserver(check);
    changes.observe(content, { subtree: true, childList: true, characterData: true });
    return () => {
      sizes.disconnect();
      changes.disconnect();
    };
  }, [areaRef, contentRef]);
  return isTabStop;
}

const overflows = (area: Element) =>
  area.scrollHeight > area.clientHeight || area.scrollWidth > area.clientWidth;
