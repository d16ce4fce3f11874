import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import type { BarItem } from './barItems';
import { isUpright } from './edges';
import { fitSlots, splitItems } from './fitItems';

/**
 * Which items have room on a bar, and which are left for its menu.
 *
 * @param items those to be shown
 * @param itemCount of all, for which the bar has slots
 * @param hasNames whether they are shown with their names
 * @returns the `ref` of the bar as well, which is measured
 */
export function useSlots(
  association: KZWEB2.Association,
  items: readonly BarItem[],
  itemCount: number,
  hasNames = false,
) {
  const bar = useRef<HTMLDivElement>(null);
  const along = isUpright(association) ? 'clientHeight' : 'clientWidth';
  const { length, fontSize } = useSize(bar, along);
  const nameSize = hasNames ? fontSize : undefined;
  const slots = fitSlots({ length, isUpright: isUpright(association), nameSize }, itemCount);
  return { bar, ...splitItems(items, slots) };
}

/** In pixels. The panel of a bar grows on its way into focus. */
function useSize(ref: RefObject<HTMLElement | null>, dimension: 'clientWidth' | 'clientHeight') {
  const [length, setLength] = useState(0);
  const [fontSize, setFontSize] = useState(0);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => {
      setLength(element[dimension]);
      setFontSize(Number.parseFloat(getComputedStyle(element).fontSize));
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [ref, dimension]);
  return { length, fontSize };
}
