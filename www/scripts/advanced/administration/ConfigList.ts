import { subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import { mode } from '../core/types';
import { loadPersistently } from '../kit/loadLate';
import { state } from '../state/state';

/** The tree of administration pages, in the left column. It loads when the configuration is first entered. */
export class ConfigList {
  constructor(config: NodeConfig) {
    let isLoading = false;
    const ending = new AbortController();
    const load = async () => {
      if (state.modes.main !== mode.configuration || isLoading) return;
      isLoading = true;
      const loaded = await loadPersistently(
        () => import('./tree/ConfigTree'),
        () => state.modes.main === mode.configuration,
      );
      isLoading = false;
      if (!loaded) return;
      ending.abort();
      new loaded.ConfigTree(config);
    };
    subscribe('modeChange', load, ending.signal);
  }
}
