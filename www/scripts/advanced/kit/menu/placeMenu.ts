import { computePosition, flip, offset, type Placement, shift, type VirtualElement } from '@floating-ui/dom';
import type { MenuPlace } from './entries';

/** How far a menu stays away from the edges of the window, in pixels. */
const PADDING = 4;

/** The space above the first entry of a menu, in pixels: one that opens beside an entry begins at its height. */
const TOP_SPACE = 4;

/** Puts a menu below an element or at a point; where it has no room there, on the other side, and always into the window. */
export const placeMenu = (menu: HTMLElement, place: MenuPlace): Promise<void> =>
  place instanceof HTMLElement ? put(menu, place, 'bottom-start') : put(menu, pointAt(place), 'right-start');

/** Puts a menu beside the entry that it belongs to. */
export const placeBeside = (menu: HTMLElement, entry: HTMLElement): Promise<void> =>
  put(menu, entry, 'right-start', -TOP_SPACE);

async function put(
  menu: HTMLElement,
  reference: HTMLElement | VirtualElement,
  placement: Placement,
  alignmentAxis = 0,
) {
  const { x, y } = await computePosition(reference, menu, {
    strategy: 'fixed',
    placement,
    middleware: [
      offset({ alignmentAxis }),
      flip({ padding: PADDING }),
      shift({ padding: PADDING, crossAxis: true }),
    ],
  });
  menu.style.left = `${x}px`;
  menu.style.top = `${y}px`;
}

const pointAt = ({ x, y }: { x: number; y: number }): VirtualElement => ({
  getBoundingClientRect: () => new DOMRect(x, y, 0, 0),
});
