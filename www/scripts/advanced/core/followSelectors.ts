import { publish, subscribe } from './bus';
import type { SelectorName } from './messages';

/** Tells what the selectors of the tool bar say: at once, and whenever the user changes one. */
export function followSelectors(
  handler: (name: SelectorName, value: number) => void,
  signal?: AbortSignal,
): void {
  subscribe('rangeSelectorValue', handler, signal);
  subscribe('rangeSelectorChanged', handler, signal);
  publish('getRangeSelectorValue', 'quality');
  publish('getRangeSelectorValue', 'size');
}
