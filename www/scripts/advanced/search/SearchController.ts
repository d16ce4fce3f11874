import { publish, subscribe } from '../core/bus';
import { mode, searchMode } from '../core/types';
import { state } from '../state/state';

/** Searches the recordings of a system and plays what it has found. So far it only announces the kind of search. */
export class SearchController {
  constructor() {
    subscribe('searchModeChange', (kind) => this.#announce(kind));
    subscribe('modeChange', (changed) => {
      if (changed === mode.search) this.#announce(state.modes.search ?? searchMode.timeline);
    });
  }

  /** The mode change that led here is still being delivered, so whoever waits for the search is told afterwards. */
  #announce(kind: (typeof searchMode)[keyof typeof searchMode]): void {
    queueMicrotask(() => publish('searchModeChanged', kind));
  }
}
