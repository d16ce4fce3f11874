import { observeElementRect, type Rect, useVirtualizer, type Virtualizer } from '@tanstack/react-virtual';
import { mean, range, sumBy } from 'es-toolkit';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { ListEntry } from '../ListEntry';
import { type ListMemory, recall } from './listMemory';
import type { OpenRow } from './listOpenRows';
import type { RowsInUse } from './RowsInUse';
import { followScrolling } from './scrolling';
import type { ListArea } from './useListArea';

export type RowVirtualizer = Virtualizer<Element, HTMLElement, string>;

/** As many rows are drawn above those on screen, and as many below: a quick finger must not outrun them. */
const MARGIN = 4;

/** What a row with a name and two more lines takes, in pixels. */
const FIRST_GUESS = 69;

export type DrawnRow = {
  key: string;
  index: number;
  /** Where the row stands in the list, in pixels. Only for one that doesn't follow the row before it. */
  top?: number;
};

/** For rows whose height is known before they are drawn. */
export type RowLayout = {
  /** In pixels. */
  heightOf(entry: ListEntry): number;
  /** How many rows are drawn above those on the screen, and how many below. */
  margin: number;
  /** How much of the list counts as the screen, in pixels. */
  getViewHeight(): number;
};

type VirtualRowsOptions = {
  listId: string;
  rows: readonly OpenRow[];
  area: ListArea;
  view: string;
  layout?: RowLayout;
  inUse: RowsInUse;
};

/** Chooses the rows that are drawn, and remembers the list's place. */
export function useVirtualRows({ listId, rows, area, view, layout, inUse }: VirtualRowsOptions) {
  const { scroller, top, start } = area;
  const margin = layout?.margin ?? MARGIN;
  const memory = recall(listId);
  const idOf = useCallback((index: number) => rows[index]?.id ?? '', [rows]);
  const last = useRef<RowVirtualizer>(undefined);
  const virtualizer = useVirtualizer<Element, HTMLElement, string>({
    count: rows.length,
    getItemKey: idOf,
    getScrollElement: () => scroller,
    scrollMargin: start,
    initialRect: scroller.getBoundingClientRect(),
    initialOffset: () => findOffset(memory, rows, start, view) ?? scroller.scrollTop,
    estimateSize: (index) => {
      const row = rows[index];
      if (layout && row) return layout.heightOf(row.entry);
      return memory.heights.get(idOf(index)) ?? memory.usualHeight ?? FIRST_GUESS;
    },
    measureElement: measureRow,
    rangeExtractor: ({ startIndex, endIndex }) => {
      const near = range(Math.max(0, startIndex - margin), Math.min(rows.length, endIndex + margin + 1));
      return [...new Set([...near, ...inUse.findIn(rows)])].toSorted((one, other) => one - other);
    },
    // When rows come and go, the first one on screen stays where it is. Not at the top: there, new ones are seen.
    anchorTo: isScrolled(last.current) ? 'end' : 'start',
    scrollEndThreshold: -1, // the end of a list holds nothing fast
    observeElementRect: (list, report) =>
      followSize(list, ({ width, height }) =>
        report({ width, height: layout && height > 0 ? layout.getViewHeight() : height }),
      ),
    observeElementOffset: followScrolling,
  });
  last.current = virtualizer;

  useLayoutEffect(() => {
    const { itemSizeCache } = virtualizer;
    if (memory.usualHeight !== undefined || itemSizeCache.size === 0) return;
    memory.usualHeight = mean([...itemSizeCache.values()]);
    virtualizer.measure({ keepMeasured: true });
  });

  // On a phone that is turned, all rows have other heights. What is on top stays there.
  const known = useRef(layout);
  useLayoutEffect(() => {
    if (known.current === layout) return;
    known.current = layout;
    const offset = virtualizer.scrollOffset ?? 0;
    const first = virtualizer.getVirtualItemForOffset(offset);
    virtualizer.measure();
    const [newStart] = (first && virtualizer.getOffsetForIndex(first.index, 'start')) ?? [];
    if (!first || newStart === undefined || !isScrolled(virtualizer)) return;
    const part = (offset - first.start) / first.size;
    virtualizer.scrollToOffset(newStart + part * virtualizer.options.estimateSize(first.index));
  }, [virtualizer, layout]);

  const shown = useRef(view);
  useLayoutEffect(() => {
    if (shown.current === view) return;
    shown.current = view;
    if (scroller.scrollTop > top) virtualizer.scrollToOffset(top);
  }, [virtualizer, scroller, top, view]);

  useLayoutEffect(
    () => () => {
      const { scrollOffset, itemSizeCache } = virtualizer;
      memory.heights = new Map([...memory.heights, ...itemSizeCache]);
      const offset = isScrolled(virtualizer) ? (scrollOffset ?? 0) : 0;
      const first = virtualizer.getVirtualItemForOffset(offset);
      memory.place =
        offset && first ? { id: first.key, offset: offset - first.start, view: shown.current } : undefined;
    },
    [virtualizer, memory],
  );

  const items = virtualizer.getVirtualItems();
  const { startIndex = 0, endIndex = -1 } = virtualizer.range ?? {};
  const isNear = (index: number) => index >= startIndex - margin && index <= endIndex + margin;
  const first = items.find(({ index }) => isNear(index));
  const final = items.findLast(({ index }) => isNear(index));
  return {
    virtualizer,
    drawn: items.map(
      ({ key, index, start: place }): DrawnRow =>
        isNear(index) ? { key, index } : { key, index, top: place - start },
    ),
    /** What the rows above and below would take, in pixels. */
    room: {
      above: Math.max(0, (first?.start ?? start) - start),
      below: Math.max(0, start + virtualizer.getTotalSize() - (final?.end ?? start)),
    },
  };
}

/** Whether something of the list's own rows has been scrolled away. */
const isScrolled = (virtualizer?: RowVirtualizer) =>
  (virtualizer?.scrollOffset ?? 0) > (virtualizer?.options.scrollMargin ?? 0);

/** Where to scroll for the place that the user has left. */
function findOffset(
  { place, heights, usualHeight = FIRST_GUESS }: ListMemory,
  rows: readonly OpenRow[],
  start: number,
  view: string,
): number | undefined {
  const index = place?.view === view ? rows.findIndex(({ id }) => id === place.id) : -1;
  if (!place || index === -1) return undefined;
  return start + sumBy(rows.slice(0, index), ({ id }) => heights.get(id) ?? usualHeight) + place.offset;
}

/** The height of a row. One that is hidden has none, and keeps what it had. */
function measureRow(
  element: HTMLElement,
  entry: ResizeObserverEntry | undefined,
  { itemSizeCache, options, indexFromElement }: RowVirtualizer,
): number {
  const index = indexFromElement(element);
  const known = itemSizeCache.get(options.getItemKey(index));
  // To measure is to lay out the page at once. The observer does so for nothing, so what is known waits for it.
  const height = entry
    ? entry.borderBoxSize[0]?.blockSize
    : (known ?? element.getBoundingClientRect().height);
  return height || known || options.estimateSize(index);
}

/** Draws the rows of a list that is shown again, or turned, before anybody sees it without them. */
function followSize(virtualizer: RowVirtualizer, report: (size: Rect) => void) {
  let isFollowing = false;
  const stop = observeElementRect(virtualizer, (size) =>
    isFollowing ? flushSync(() => report(size)) : report(size),
  );
  isFollowing = true;
  return stop;
}
