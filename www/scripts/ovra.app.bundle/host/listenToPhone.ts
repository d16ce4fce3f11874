type ListenerOptions = { signal: AbortSignal; capture?: boolean };

/** An element, since only there every browser asks those first that capture. */
const told = document.createElement('div');
const passOn = ({ type }: Event) => void told.dispatchEvent(new Event(type));

/** How many listen to an event, by its type. */
const counts = new Map<string, number>();

/**
 * Listens to what the phone tells the page, such as "backbutton" or "pause", until `signal` aborts. Some shells put a
 * `document.addEventListener` of their own in place for that, which knows no options. So one plain listener passes it all on, and here
 * a listener can come first, keep an event from the others, and end. It goes with the last one, since some shells leave "Back" to the
 * phone only while nobody listens.
 */
export function listenToPhone(
  type: string,
  listener: (event: Event) => void,
  { signal, capture }: ListenerOptions,
): void {
  if (signal.aborted) return;
  told.addEventListener(type, listener, { signal, capture });
  if (count(type, 1) === 1) document.addEventListener(type, passOn);
  const end = () => count(type, -1) === 0 && document.removeEventListener(type, passOn);
  signal.addEventListener('abort', end, { once: true });
}

function count(type: string, change: 1 | -1): number {
  const changed = (counts.get(type) ?? 0) + change;
  counts.set(type, changed);
  return changed;
}
