import { observeElementRect, type Rect, type VirtualItem, type Virtualizer } from '@tanstack/react-virtual';
import { flushSync } from 'react-dom';

export type RowVirtualizer = Virtualizer<Element, HTMLElement, string>;

/** The height of a row. One that is hidden has none, and keeps what it had. */
export function measureRow(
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

/** Whether a row would move what is on the screen, now that it has another height. */
export function isAboveScreen(
  { key, start, end }: VirtualItem<string>,
  _change: number,
  { itemSizeCache, scrollOffset }: RowVirtualizer,
): boolean {
  const top = scrollOffset ?? 0;
  // The height of a row which is drawn for the first time was a guess, and so was its end.
  return itemSizeCache.has(key) ? end <= top : start < top;
}

/** Draws the rows of a list that is shown again, or turned, before anybody sees it without them. */
export function followSize(
  virtualizer: RowVirtualizer,
  report: (size: Rect) => void,
): (() => void) | undefined {
  let isFollowing = false;
  const stop = observeElementRect(virtualizer, (size) =>
    isFollowing ? flushSync(() => report(size)) : report(size),
  );
  isFollowing = true;
  return stop ?? undefined;
}
