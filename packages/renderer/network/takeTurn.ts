import { REQUESTS_PER_HOST } from '../tuning';

/** For each host, who has a request under way and who waits, in the order in which they came. */
const lines = new Map<string, (() => void)[]>();

/** Those in the lines who pass the others. */
const hasty = new WeakSet<() => void>();

/**
 * Waits until one more picture may be asked of the host of an address. All players share the same few turns, and so
 * does whatever else can wait: the other connections stay free for commands. The turn lasts until the function is
 * called that this gives, or until the signal aborts.
 *
 * @param goesFirst passes all who wait and don't
 */
export function takeTurn(address: string, signal: AbortSignal, goesFirst = false): Promise<() => void> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    const { host } = new URL(address, location.href);
    const line = lines.get(host) ?? [];
    lines.set(host, line);

    const begin = () => resolve(leave);
    const leave = () => {
      const place = line.indexOf(begin);
      if (place === -1) return;
      line.splice(place, 1);
      signal.removeEventListener('abort', leave);
      reject(signal.reason);
      if (place < REQUESTS_PER_HOST) line[REQUESTS_PER_HOST - 1]?.();
      if (line.length === 0) lines.delete(host);
    };
    signal.addEventListener('abort', leave);
    if (goesFirst) hasty.add(begin);
    const passed = line.findIndex((other, place) => place >= REQUESTS_PER_HOST && !hasty.has(other));
    line.splice(goesFirst && passed !== -1 ? passed : line.length, 0, begin);
    if (line.length <= REQUESTS_PER_HOST) begin();
  });
}
