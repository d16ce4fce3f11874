import { subscribe } from '../core/bus';
import { mode } from '../core/types';

type SearchParts = typeof import('./searchParts');

let parts: Promise<SearchParts> | undefined;

/**
 * Starts what works in search mode alone when that mode is first entered, since all of it loads then. Whoever has asked first
 * is started first.
 */
export function onFirstSearch(start: (parts: SearchParts) => void): void {
  const ending = new AbortController();
  const begin = async () => {
    parts ??= import('./searchParts');
    start(await parts);
  };
  subscribe(
    'modeChange',
    (changed) => {
      if (changed !== mode.search) return;
      ending.abort();
      void begin();
    },
    ending.signal,
  );
}
