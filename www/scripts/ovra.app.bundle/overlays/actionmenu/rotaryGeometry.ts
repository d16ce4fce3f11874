/*
 * Where things stand on the quarter ring around the corner. All angles are in radians, seen from the corner: 0 points
 * straight up along the right edge, and a quarter of a turn points left along the lower edge.
 */

const QUARTER = Math.PI / 2;

/** Pixels: the square of an item, and the thickness of the ring. */
export const MENU_ICON_SIDE = 48;

/** A place as seen from the corner, in pixels upwards and to the left. */
export type Place = { up: number; left: number };

export type RotaryRing = {
  /** The angle that an item takes. */
  singleItem: number;
  /** The angle between two items. */
  space: number;
  /** How many items there is room for. */
  maxDisplayed: number;
};

export const slotOf = ({ singleItem, space }: Omit<RotaryRing, 'maxDisplayed'>): number => singleItem + space;

/** As many items as there is room for, evenly spread. */
export function calculateRotaryAngles(radius: number): Pick<RotaryRing, 'singleItem' | 'space'> {
  const singleItem = MENU_ICON_SIDE / (radius - MENU_ICON_SIDE / 2);
  return { singleItem, space: QUARTER / Math.floor(QUARTER / singleItem) - singleItem };
}

/** The tiny share makes up for what the division loses where the items fill the ring exactly. */
export const calculateMaxDisplayed = (angles: Pick<RotaryRing, 'singleItem' | 'space'>): number =>
  Math.floor(QUARTER / slotOf(angles) + 1e-6);

export function measureRing(radius: number): RotaryRing {
  const angles = calculateRotaryAngles(radius);
  return { ...angles, maxDisplayed: calculateMaxDisplayed(angles) };
}

/** The angle of an item's middle on a ring that has been turned by `rotation`. */
export const angleForItemIndex = (ring: RotaryRing, index: number, rotation: number): number =>
  rotation + ring.singleItem / 2 + slotOf(ring) * index;

/** Few items stand in the middle of the ring, many begin at the right edge. */
export function getInitialRotation(ring: RotaryRing, count: number): number {
  if (count >= ring.maxDisplayed) return ring.space / 2;
  return angleForItemIndex(ring, Math.floor((ring.maxDisplayed - count) / 2), 0);
}

/** Keeps the ring from being turned so far that its last item leaves at the right, or its first at the lower edge. */
export function boundRotation(ring: RotaryRing, count: number, rotation: number): number {
  const slot = slotOf(ring);
  const most = QUARTER - slot - ring.singleItem / 2;
  const least = slot / 2 - angleForItemIndex(ring, count - 1, 0);
  return Math.max(least, Math.min(most, rotation));
}

/** Turns the ring no further than needed to have all of an item in sight. */
export function turnIntoSight(ring: RotaryRing, index: number, rotation: number): number {
  const half = slotOf(ring) / 2;
  const atRest = angleForItemIndex(ring, index, 0);
  return Math.max(half - atRest, Math.min(QUARTER - half - atRest, rotation));
}

/** The item at an angle, or -1 for exactly between two of them and beside them all. */
export function findItemAt(ring: RotaryRing, count: number, rotation: number, angle: number): number {
  const slots = (angle - angleForItemIndex(ring, 0, rotation)) / slotOf(ring);
  const index = Math.round(slots);
  const isBetween = Math.abs(Math.abs(slots - index) - 0.5) < 1e-9;
  return isBetween || index < 0 || index >= count ? -1 : index;
}

/** Where an item's square begins. One that has been turned out of sight doesn't come round again. */
export function placeItem(radius: number, angle: number): { bottom: number; right: number } {
  const middle = radius - MENU_ICON_SIDE / 2;
  const seen = Math.max(-QUARTER, Math.min(2 * QUARTER, angle));
  return {
    bottom: Math.cos(seen) * middle - MENU_ICON_SIDE / 2,
    right: Math.sin(seen) * middle - MENU_ICON_SIDE / 2,
  };
}

/** A place in the window as seen from the lower right corner of an element. */
export function placeFromCorner(element: Element, { clientX, clientY }: MouseEvent): Place {
  const { right, bottom } = element.getBoundingClientRect();
  return { up: bottom - clientY, left: right - clientX };
}

export const angleOf = ({ up, left }: Place): number => Math.atan2(left, up);

export function isOnRing(radius: number, { up, left }: Place): boolean {
  const distance = Math.hypot(up, left);
  return distance >= radius - MENU_ICON_SIDE && distance <= radius;
}

/** Whether a movement goes rather around the corner than towards it or away. */
export function isAround(from: Place, to: Place): boolean {
  const [before, after] = [Math.hypot(from.up, from.left), Math.hypot(to.up, to.left)];
  return Math.abs(angleOf(to) - angleOf(from)) * before > Math.abs(after - before);
}
