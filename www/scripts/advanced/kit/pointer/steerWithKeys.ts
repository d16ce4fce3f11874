import { directions, type Edge, type EdgeName, type Size, withinLimits } from './edges';

/** How far one press of an arrow key moves an edge, in pixels. */
const STEP = 16;

/** What each key does: so many steps in the direction of the edge's axis. */
const keys = {
  width: { ArrowLeft: -STEP, ArrowRight: STEP },
  height: { ArrowUp: -STEP, ArrowDown: STEP },
} as const;

/**
 * Makes the handle of an edge what screen readers call a separator: it can be focused, tells the element's size, and moves
 * with the arrow keys, or with Home and End as far as it goes.
 */
export function steerWithKeys(
  handle: HTMLElement,
  element: HTMLElement,
  name: EdgeName,
  edge: Edge,
  onChange: (size: Size) => void,
  signal?: AbortSignal,
): void {
  const { side, sign } = directions[name];
  const sizeOf = (): Size => ({ width: element.offsetWidth, height: element.offsetHeight });

  const tell = () => {
    const [least, most] = edge.limits();
    handle.ariaValueMin = `${Math.round(least)}`;
    handle.ariaValueMax = `${Math.round(most)}`;
    handle.ariaValueNow = `${sizeOf()[side]}`;
  };

  handle.role = 'separator';
  handle.tabIndex = 0;
  handle.ariaLabel = edge.label;
  // The line between two things that lie side by side is upright.
  handle.ariaOrientation = side === 'width' ? 'vertical' : 'horizontal';
  const observer = new ResizeObserver(tell);
  observer.observe(element);
  signal?.addEventListener('abort', () => observer.disconnect(), { once: true });

  handle.addEventListener('keydown', (event) => {
    const by = (keys[side] as Record<string, number>)[event.key];
    const asked =
      by !== undefined ? sizeOf()[side] + sign * by : { Home: 0, End: Number.MAX_SAFE_INTEGER }[event.key];
    if (asked === undefined) return;
    event.preventDefault();
    onChange({ ...sizeOf(), [side]: withinLimits(edge, asked) });
    tell();
  });
}
