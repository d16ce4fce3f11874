import { type End, replace } from './replace';

/**
 * Safari may end the process that holds the canvases while nobody sees the page. They are empty when it is seen again, and no event
 * says so.
 */
export function emptyUnseenCanvases(): End {
  const drawn = new Set<CanvasRenderingContext2D>();
  const habit = new AbortController();
  const { getContext } = HTMLCanvasElement.prototype;
  const restored = Object.getOwnPropertyDescriptor(HTMLElement.prototype, 'oncontextrestored');

  const endGetting = replace(HTMLCanvasElement.prototype, 'getContext', {
    value(this: HTMLCanvasElement, ...wish: Parameters<typeof getContext>) {
      const context = getContext.apply(this, wish);
      if (context instanceof CanvasRenderingContext2D) drawn.add(context);
      return context;
    },
  });
  Reflect.deleteProperty(HTMLElement.prototype, 'oncontextrestored');
  const emptyAll = () => {
    if (document.hidden) return;
    for (const context of drawn) empty(context);
  };
  // On the way to the document, since whoever listens there is to find them empty.
  addEventListener('visibilitychange', emptyAll, { capture: true, signal: habit.signal });
  return () => {
    habit.abort();
    endGetting();
    if (restored) Object.defineProperty(HTMLElement.prototype, 'oncontextrestored', restored);
  };
}

function empty(context: CanvasRenderingContext2D): void {
  context.save();
  context.resetTransform();
  context.clearRect(0, 0, context.canvas.width, context.canvas.height);
  context.restore();
}
