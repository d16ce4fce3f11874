import { mean, range } from 'es-toolkit';
import { useLayoutEffect, useRef } from 'react';
import type { RowVirtualizer } from './heights';
import type { ListMemory } from './listMemory';
import type { ListArea } from './useListArea';

/**
 * Fills a list's memory with what is measured, and in the end with the list's place. A list that shows something else
 * than before begins at its top.
 */
export function useListMemory(
  memory: ListMemory,
  virtualizer: RowVirtualizer,
  { scroller, top }: ListArea,
  view: string,
): void {
  useLayoutEffect(() => {
    if (memory.usualHeight || virtualizer.itemSizeCache.size === 0) return;
    memory.usualHeight = mean([...virtualizer.itemSizeCache.values()]);
    virtualizer.measure({ keepMeasured: true });
  });

  const shown = useRef(view);
  useLayoutEffect(() => {
    if (shown.current === view) return;
    shown.current = view;
    if (scroller.scrollTop > top) virtualizer.scrollToOffset(top);
  }, [virtualizer, scroller, top, view]);

  useLayoutEffect(() => {
    const remember = () => {
      memory.heights = findHeights(virtualizer, memory);
      const offset = virtualizer.scrollOffset ?? 0;
      const first = virtualizer.getVirtualItemForOffset(offset);
      const isAtTop = !first || offset <= virtualizer.options.scrollMargin;
      memory.place = isAtTop
        ? undefined
        : { id: first.key, offset: offset - first.start, view: shown.current };
    };
    return remember;
  }, [virtualizer, memory]);
}

/** Of the rows that the list has now: others may never come back. */
function findHeights(
  { itemSizeCache, options }: RowVirtualizer,
  { heights }: ListMemory,
): ListMemory['heights'] {
  const ids = range(options.count).map(options.getItemKey);
  return new Map(
    ids.flatMap((id) => {
      const height = itemSizeCache.get(id) ?? heights.get(id);
      return height === undefined ? [] : [[id, height]];
    }),
  );
}
