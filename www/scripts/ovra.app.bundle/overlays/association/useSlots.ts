import { isEqual } from 'es-toolkit';
import { useCallback, useState } from 'react';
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
 * @returns the `ref` as well of what holds them, which is measured
 */
export function useSlots(
  association: KZWEB2.Association,
  items: readonly BarItem[],
  itemCount: number,
  hasNames = false,
) {
  const along = isUpright(association) ? 'clientHeight' : 'clientWidth';
  const { ref, length, fontSize, scale } = useSize(along);
  const nameSize = hasNames ? fontSize : undefined;
  const slots = fitSlots({ length, isUpright: isUpright(association), nameSize, scale }, itemCount);
  return { bar: ref, ...splitItems(items, slots) };
}

/** In pixels. The panel of a bar grows on its way into focus. */
function useSize(dimension: 'clientWidth' | 'clientHeight') {
  const [size, setSize] = useState({ length: 0, fontSize: 0, scale: 1 });
  const ref = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const measure = () => {
        const style = getComputedStyle(element);
        const next = {
          length: element[dimension],
          fontSize: Number.parseFloat(style.fontSize),
          scale: Number(style.getPropertyValue('--slot-scale')) || 1,
        };
        setSize((last) => (isEqual(last, next) ? last : next));
      };
      measure();
      const sizes = new ResizeObserver(measure);
      sizes.observe(element);
      return () => sizes.disconnect();
    },
    [dimension],
  );
  return { ref, ...size };
}
