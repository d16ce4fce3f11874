import { useVirtualizer } from '@tanstack/react-virtual';
import { range } from 'es-toolkit';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { ListEntry } from '../ListEntry';
import { followSize, isAboveScreen, measureRow, type RowVirtualizer } from './heights';
import { findPlace, recall } from './listMemory';
import type { OpenRow } from './listOpenRows';
import type { RowsInUse } from './RowsInUse';
import { followScrolling } from './scrolling';
import type { ListArea } from './useListArea';
import { useListMemory } from './useListMemory';

/** As many rows are drawn above those on screen, and as many below: a quick finger must not outrun them. */
const MARGIN = 4;

/** The height of a row with a name and two more lines, in pixels: a guess until the list has drawn some. */
const FIRST_GUESS = 69;

/** For rows whose height is known before they are drawn. */
export type RowLayout = {
  /** In pixels. */
  heightOf(entry: ListEntry): number;
  /** How many rows are drawn above those on the screen, and how many below. */
  margin: number;
  /** How much of the list counts as the screen, in pixels. */
  getViewHeight(): number;
};

export type DrawnRow = {
  key: string;
  index: number;
  /** Where the row stands in the list, in pixels. Only for one that doesn't follow the row before it. */
  top?: number;
};

type VirtualRowsOptions = {
  listId: string;
  rows: readonly OpenRow[];
  area: ListArea;
  view: string;
  layout?: RowLayout;
  inUse: RowsInUse;
};

/** Chooses the rows that are drawn: those around the screen, and those in use elsewhere. */
export function useVirtualRows({ listId, rows, area, view, layout, inUse }: VirtualRowsOptions) {
  const { scroller, start } = area;
  const margin = layout?.margin ?? MARGIN;
  const memory = recall(listId);
  const idOf = useCallback((index: number) => rows[index]?.id ?? '', [rows]);
  const expectHeight = (index: number) => {
    const row = rows[index];
    if (layout && row) return layout.heightOf(row.entry);
    return memory.heights.get(idOf(index)) ?? memory.usualHeight ?? FIRST_GUESS;
  };
  const [initialRect] = useState(() => scroller.getBoundingClientRect());
  const last = useRef<RowVirtualizer>(undefined);
  const isScrolled = (last.current?.scrollOffset ?? 0) > start;

  const virtualizer = useVirtualizer<Element, HTMLElement, string>({
    count: rows.length,
    getItemKey: idOf,
    getScrollElement: () => scroller,
    scrollMargin: start,
    initialRect,
    initialOffset() {
      const place = findPlace(memory, rows, view, expectHeight);
      return place === undefined ? scroller.scrollTop : start + place;
    },
    estimateSize: expectHeight,
    measureElement: measureRow,
    rangeExtractor({ startIndex, endIndex }) {
      const near = range(Math.max(0, startIndex - margin), Math.min(rows.length, endIndex + margin + 1));
      return [...new Set([...near, ...inUse.findIn(rows)])].toSorted((one, other) => one - other);
    },
    // When rows come and go, the first one on screen stays where it is. Not at the top: there, new ones are seen.
    anchorTo: isScrolled ? 'end' : 'start',
    scrollEndThreshold: -1, // the end of a list holds nothing fast
    observeElementRect: (list, report) =>
      followSize(list, ({ width, height }) =>
        report({ width, height: layout && height > 0 ? layout.getViewHeight() : height }),
      ),
    observeElementOffset: followScrolling,
  });
  last.current = virtualizer;
  virtualizer.shouldAdjustScrollPositionOnItemSizeChange = isAboveScreen;
  useListMemory(memory, virtualizer, area, view);
  usePlaceThroughTurn(virtualizer, layout);

  const items = virtualizer.getVirtualItems();
  const { startIndex = 0, endIndex = -1 } = virtualizer.range ?? {};
  const isNear = ({ index }: { index: number }) => index >= startIndex - margin && index <= endIndex + margin;
  return {
    virtualizer,
    drawn: items.map((item): DrawnRow => {
      const { key, index } = item;
      return isNear(item) ? { key, index } : { key, index, top: item.start - start };
    }),
    /** What the rows above and below would take, in pixels. */
    room: {
      above: Math.max(0, (items.find(isNear)?.start ?? start) - start),
      below: Math.max(0, start + virtualizer.getTotalSize() - (items.findLast(isNear)?.end ?? start)),
    },
  };
}

/** On a phone that is turned, rows of a known height have another one. What is on top stays there. */
function usePlaceThroughTurn(virtualizer: RowVirtualizer, layout: RowLayout | undefined): void {
  const known = useRef(layout);
  useLayoutEffect(() => {
    if (known.current === layout) return;
    known.current = layout;
    const offset = virtualizer.scrollOffset ?? 0;
    const first = virtualizer.getVirtualItemForOffset(offset);
    virtualizer.measure();
    if (!first || offset <= virtualizer.options.scrollMargin) return;
    const part = (offset - first.start) / first.size;
    const [start] = virtualizer.getOffsetForIndex(first.index, 'start') ?? [first.start];
    virtualizer.scrollToOffset(start + part * virtualizer.options.estimateSize(first.index));
  }, [virtualizer, layout]);
}
