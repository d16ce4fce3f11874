import { type RefObject, useLayoutEffect, useState } from 'react';
import { getScrollParent, listenToScrolling } from '../../../common/list/rows/scrolling';
import { UxConstants } from '../../../libs/UxConstants';
import type { PercentBox } from '../../../libs/video/panelPlaces';

/**
 * Where the page lies, seen from one of its rows: a panel that takes this place fills the page, and is still the row's
 * own. What scrolls confines whatever is fixed, so nothing else would do. Until the panel goes back, nothing scrolls.
 */
export function usePagePlace(row: RefObject<HTMLElement | null>, isNeeded: boolean) {
  const [place, setPlace] = useState<PercentBox>();
  // With the page itself, or when the device is turned, the panel takes its place at once.
  const [isSteady, setSteady] = useState(isNeeded);

  useLayoutEffect(() => {
    const element = row.current;
    if (!isNeeded || !element) return;
    const scroller = getScrollParent(element);
    const measure = () => {
      const [own, page] = [element.getBoundingClientRect(), scroller.getBoundingClientRect()];
      if (own.height === 0 || page.height === 0) return; // hidden
      setPlace({
        top: (100 * (page.top - own.top)) / own.height,
        left: (100 * (page.left - own.left)) / own.width,
        width: (100 * page.width) / own.width,
        height: (100 * page.height) / own.height,
      });
    };
    scroller.style.overflow = 'hidden';
    measure();
    const sizes = new ResizeObserver(measure);
    for (const measured of [element, scroller]) sizes.observe(measured);
    const stopListening = listenToScrolling(scroller, measure);
    const timer = setTimeout(() => setSteady(true), UxConstants.animation.medium);
    return () => {
      clearTimeout(timer);
      stopListening();
      sizes.disconnect();
      scroller.style.overflow = '';
      setPlace(undefined);
      setSteady(false);
    };
  }, [row, isNeeded]);

  return { page: isNeeded ? place : undefined, isSteady: isNeeded && isSteady };
}
