import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import SettingsStore from '../../stores/SettingsStore';
import type { BarItem } from './barItems';
import { isUpright } from './edges';
import { fitSlots, splitItems } from './fitItems';

/**
 * Which items have room on a bar, and which are left for its menu.
 *
 * @param items those to be shown
 * @param itemCount of all, for which the bar has slots
 * @returns the `ref` of the bar as well, which is measured
 */
export function useSlots(association: KZWEB2.Association, items: readonly BarItem[], itemCount: number) {
  const bar = useRef<HTMLDivElement>(null);
  const hasLabels = useStores(SettingsStore.getAssociationLabelsEnabled);
  const along = isUpright(association) ? 'clientHeight' : 'clientWidth';
  const length = useSize(bar, along);
  const slots = fitSlots({ length, isUpright: isUpright(association), hasLabels }, itemCount);
  return { bar, ...splitItems(items, slots) };
}

/** In pixels. The panel of a bar grows on its way into focus. */
function useSize(ref: RefObject<HTMLElement | null>, dimension: 'clientWidth' | 'clientHeight'): number {
  const [size, setSize] = useState(0);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => setSize(element[dimension]);
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [ref, dimension]);
  return size;
}
