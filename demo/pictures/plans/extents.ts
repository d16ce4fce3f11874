/** What each plan shows of its site. It stands apart from the drawing, which is too much to load for whoever only lists maps. */

/** Of every plan, in pixels: large enough to be looked at from close by. */
export const PLAN_SIZE = { width: 2000, height: 1400 };

/** The upper left corner, in metres. */
type Extent = { readonly left: number; readonly top: number; readonly pixelsPerMetre: number };

const building: Extent = { left: 36, top: 22, pixelsPerMetre: 20 };

export const extents = {
  yard: { left: 0, top: 0, pixelsPerMetre: 10 },
  groundFloor: building,
  roofLevel: building,
  basement: building,
  gatehouse: { left: 0, top: 0, pixelsPerMetre: 50 },
  emptyRoom: { left: 0, top: 0, pixelsPerMetre: 100 },
} satisfies Record<string, Extent>;

export type PlanName = keyof typeof extents;

/** Where a place lies on a plan, from metres to pixels. */
export function placeOn(plan: PlanName, x: number, y: number): { x: number; y: number } {
  const { left, top, pixelsPerMetre } = extents[plan];
  return { x: (x - left) * pixelsPerMetre, y: (y - top) * pixelsPerMetre };
}
