const news = new EventTarget();

/** Tells that the device is in another network: what was learned of its hosts counts no more. */
export const noteNewNetwork = (): boolean => news.dispatchEvent(new Event('change'));

addEventListener('online', noteNewNetwork);

/** Calls back for each new network, until the signal aborts. */
export const followNetwork = (onChange: () => void, signal?: AbortSignal): void =>
  news.addEventListener('change', onChange, signal && { signal });

/** Calls back when the network may have another speed or be of another kind, in the browsers that tell. */
export function followConnection(onChange: () => void, signal: AbortSignal): void {
  const { connection }: { connection?: Partial<EventTarget> } = navigator as object; // TypeScript doesn't know of it
  connection?.addEventListener?.('change', onChange, { signal });
}
