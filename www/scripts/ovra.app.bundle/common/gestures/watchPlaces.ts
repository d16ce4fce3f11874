import { UxConstants } from '../../libs/UxConstants';

type Place = { left: number; top: number };
type Watched = { place?: Place; onMove: () => void };

const watched = new Map<HTMLElement, Watched>();
let frame: number | undefined;

/** Elements move when others come or go. The texts over video change with every frame, and move nothing. */
const canMoveOthers = (changes: readonly MutationRecord[]): boolean =>
  changes.some(({ addedNodes, removedNodes }) =>
    [...addedNodes, ...removedNodes].some((node) => node instanceof Element),
  );

const observer = new MutationObserver((changes) => {
  if (canMoveOthers(changes)) reviewBeforeDrawing();
});

/**
 * Calls back when an element has moved because the page has changed, not because somebody scrolls or the page glides.
 * The returned function ends that.
 */
export function watchPlace(element: HTMLElement, onMove: () => void): () => void {
  if (watched.size === 0) observer.observe(document.body, { childList: true, subtree: true });
  watched.set(element, { onMove });
  reviewBeforeDrawing();
  return () => {
    watched.delete(element);
    if (watched.size > 0) return;
    observer.disconnect();
    if (frame !== undefined) cancelAnimationFrame(frame);
    frame = undefined;
  };
}

/** Finds what has moved since the page was drawn last. */
export function reviewPlaces(): void {
  const hasChanged = canMoveOthers(observer.takeRecords());
  if (frame !== undefined) cancelAnimationFrame(frame);
  else if (!hasChanged) return;
  frame = undefined;
  for (const [element, each] of watched) {
    const before = each.place;
    each.place = findPlace(element);
    if (before && isFar(before, each.place)) each.onMove();
  }
}

/** Once for all that changes until then: each look lays out the page. */
function reviewBeforeDrawing(): void {
  frame ??= requestAnimationFrame(reviewPlaces);
}

/** The place in the document as if nothing were scrolled. */
function findPlace(element: HTMLElement): Place {
  const place = { left: 0, top: 0 };
  for (let each: Element | null = element; each instanceof HTMLElement; each = each.offsetParent) {
    place.left += each.offsetLeft;
    place.top += each.offsetTop;
  }
  return place;
}

const isFar = (one: Place, other: Place): boolean =>
  Math.hypot(one.left - other.left, one.top - other.top) > UxConstants.gesture.dragStartDistance;
