import type { WatchedItem } from './StatusWatch';

const marked = new WeakMap<Element, WatchedItem>();

/** Notes what an element on a map stands for: messages carry the element, and its id may be that of others. */
export const noteMarked = (element: Element, item: WatchedItem): void => void marked.set(element, item);

/** What an element on a map, or one inside of it, stands for. */
export function markedBy(element: Element): WatchedItem | undefined {
  const marker = element.closest('.mapItem');
  return marked.get(marker ?? element);
}
