import { subscribe } from '../core/bus';
import type { Mode } from '../core/types';
import { loadPersistently } from '../kit/loadLate';
import { state } from '../state/state';

/**
 * Loads what works in one mode alone when that mode is first entered, and then starts it. The returned function does so at
 * once, for a page that is in this mode already.
 */
export function loadOnEntry<Parts>(
  mode: Mode,
  load: () => Promise<Parts>,
  start: (parts: Parts) => void,
  onFailure?: () => void,
): () => Promise<void> {
  const ending = new AbortController();
  let isLoading = false;
  const isEntered = () => state.modes.main === mode;
  const enter = async () => {
    if (isLoading) return;
    isLoading = true;
    const parts = await loadPersistently(load, isEntered, onFailure);
    isLoading = false;
    if (!parts) return;
    ending.abort();
    start(parts);
  };
  subscribe('modeChange', (changed) => changed === mode && enter(), ending.signal);
  return enter;
}
