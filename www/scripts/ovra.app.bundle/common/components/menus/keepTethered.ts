import { autoUpdate, computePosition, flip, type Placement, shift, size } from '@floating-ui/dom';

/** Where a menu stands: its upper left corner in the window, in pixels. */
export type Place = { left: number; top: number; isUpwards: boolean };

/** Pixels between a menu and the edge of the window. */
const MARGIN = 8;

/** Pixels: a menu that has less room beside its target covers it rather than show a single row. */
const LEAST_HEIGHT = 160;

const middleware = [
  flip({ padding: MARGIN }),
  size({
    padding: MARGIN,
    apply({ availableHeight, elements }) {
      elements.floating.style.maxHeight = `${Math.max(availableHeight, LEAST_HEIGHT)}px`;
    },
  }),
  shift({ padding: MARGIN, crossAxis: true }),
];

/** Tells where a menu belongs, now and whenever it or its target moves, until the returned function is called. */
export function keepTethered(
  target: Element,
  menu: HTMLElement,
  placement: Placement,
  onPlace: (place: Place) => void,
): () => void {
  return autoUpdate(target, menu, async () => {
    const found = await computePosition(target, menu, { placement, strategy: 'fixed', middleware });
    const isUpwards = found.placement.startsWith('top');
    onPlace({ left: Math.round(found.x), top: Math.round(found.y), isUpwards });
  });
}
