import { subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import { mode } from '../core/types';
import type { ConfigTree } from './tree/ConfigTree';

/**
 * The tree of administration pages, in the left column. It loads when the configuration is first entered, or else with the
 * next page that can be loaded.
 */
export class ConfigList {
  #tree: ConfigTree | undefined;

  constructor(config: NodeConfig) {
    const load = async () => {
      if (this.#tree) return;
      const loaded = await import('./tree/ConfigTree').catch(() => undefined);
      if (loaded) this.#tree ??= new loaded.ConfigTree(config);
    };
    subscribe('modeChange', (changed) => void (changed === mode.configuration && load()));
    subscribe('configPageLoaded', () => void load());
  }
}
