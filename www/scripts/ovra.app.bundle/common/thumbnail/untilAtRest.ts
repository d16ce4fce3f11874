/** Milliseconds: a finger that scrolls on moves again sooner, and nobody waits for so short a time. */
const REST = 150;

/** Waits until an element has stayed in its place for a moment. Rejects when the signal aborts. */
export function untilAtRest(element: Element, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    const end = () => {
      clearTimeout(timer);
      document.removeEventListener('scroll', wait, { capture: true });
      signal.removeEventListener('abort', end);
      if (signal.aborted) reject(signal.reason);
      else resolve();
    };
    let timer = setTimeout(end, REST);
    const wait = ({ target }: Event) => {
      if (!(target instanceof Node && target.contains(element))) return;
      clearTimeout(timer);
      timer = setTimeout(end, REST);
    };
    document.addEventListener('scroll', wait, { capture: true, passive: true });
    signal.addEventListener('abort', end);
  });
}
