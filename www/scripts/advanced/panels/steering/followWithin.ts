import { followPress } from '@brinmoor/presses';

/** How a press has ended. `left`: its pointer is beside the element, and still down. */
export type PressEnd = 'released' | 'left' | 'lost';

type Following = {
  /** In pixels of the window. */
  onStep?: (place: { x: number; y: number }) => void;
  /** Comes once, unless the signal is aborted before. */
  onEnd: (how: PressEnd) => void;
  /** Ends it without a call. */
  signal: AbortSignal;
};

/** Follows a press on an element until its pointer is released, has left the element, or is lost. */
export function followWithin(
  press: PointerEvent,
  element: Element,
  { onStep, onEnd, signal }: Following,
): void {
  const over = new AbortController();
  signal.addEventListener('abort', () => over.abort(), { signal: over.signal });
  const end = (how: PressEnd) => {
    over.abort();
    onEnd(how);
  };
  const onMove = ({ clientX: x, clientY: y }: PointerEvent) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    onStep?.({ x, y });
    if (x < left || x > right || y < top || y > bottom) end('left');
  };
  followPress(press, {
    source: element,
    onMove,
    onEnd: (release) => end(release ? 'released' : 'lost'),
    signal: over.signal,
  });
  try {
    // Its pointer tells of itself also where something else lies above the element, and outside of the window.
    if (press.target instanceof Element) press.target.setPointerCapture(press.pointerId);
  } catch {
    // It has been released already, and that is told next.
  }
}
