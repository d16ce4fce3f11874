import type { PageDimensions } from '../../../modals/usePageDimensions';

/** Pixels by which a menu that has left the page lies inside its edge once it is moved back. */
export const OFFSET_ADJUSTMENT = 8;

/** The corner of the menu that lies on the place where the menu stands in the page. */
export type MenuPosition = 'top-left' | 'top-right' | 'bottom-left' | 'bottom-right';

/** How far the edges of a moved menu lie from that place, in pixels towards the middle of the menu. */
export type MenuOffsets = {
  offsetTop?: number;
  offsetLeft?: number;
  offsetRight?: number;
  offsetBottom?: number;
};

/**
 * Moves a menu back inside the page where it has left it.
 * @param offsets that the menu has now. The move is added to them: a menu that grows would else jump to and fro for ever
 * @param menu where it lies now
 */
export function adjustOffsets(
  offsets: MenuOffsets,
  position: MenuPosition,
  menu: DOMRect,
  page: PageDimensions,
): MenuOffsets {
  const right = findShift(menu.left, menu.right, page.left, page.left + page.width);
  const down = findShift(menu.top, menu.bottom, page.top, page.top + page.height);
  const { offsetTop = 0, offsetLeft = 0, offsetRight = 0, offsetBottom = 0 } = offsets;
  const across = position.endsWith('left')
    ? { offsetLeft: offsetLeft + right }
    : { offsetRight: offsetRight - right };
  const along = position.startsWith('top')
    ? { offsetTop: offsetTop + down }
    : { offsetBottom: offsetBottom - down };
  return { ...offsets, ...(right !== 0 && across), ...(down !== 0 && along) };
}

/** How far a menu must move along one axis to lie between two edges. Its beginning matters more than its end. */
function findShift(start: number, end: number, from: number, to: number): number {
  const overflow = Math.round(end - to); // the browser counts in fractions, and a menu must come to rest
  const shift = overflow > 0 ? -(overflow + OFFSET_ADJUSTMENT) : 0;
  return start + shift < from ? Math.round(from + OFFSET_ADJUSTMENT - start) : shift;
}
