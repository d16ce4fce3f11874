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
export function followPress(
  press: PointerEvent,
  element: Element,
  { onStep, onEnd, signal }: Following,
): void {
  const { pointerId, target } = press;
  const over = new AbortController();
  const end = (how: PressEnd) => {
    if (over.signal.aborted) return;
    over.abort();
    onEnd(how);
  };
  const listen = (
    name: 'pointermove' | 'pointerup' | 'pointercancel' | 'lostpointercapture',
    handler: (event: PointerEvent) => void,
  ) =>
    addEventListener(name, (event) => event.pointerId === pointerId && handler(event), {
      capture: true,
      signal: over.signal,
    });
  signal.addEventListener('abort', () => over.abort(), { signal: over.signal });
  listen('pointermove', ({ clientX: x, clientY: y, buttons }) => {
    if (buttons === 0) return end('lost'); // it was released where the page could not see it
    const { left, right, top, bottom } = element.getBoundingClientRect();
    onStep?.({ x, y });
    if (x < left || x > right || y < top || y > bottom) end('left');
  });
  listen('pointerup', () => end('released'));
  listen('pointercancel', () => end('lost'));
  listen('lostpointercapture', () => end('lost'));
  try {
    // Its pointer tells of itself also where something else lies above the element, and outside of the window.
    if (target instanceof Element) target.setPointerCapture(pointerId);
  } catch {
    // It has been released already, and that is told next.
  }
}
