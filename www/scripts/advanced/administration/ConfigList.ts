import { subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import { mode } from '../core/types';
import type { ConfigTree } from './tree/ConfigTree';

/** The tree of administration pages, in the left column. It loads when the configuration is first entered. */
export class ConfigList {
  #tree: ConfigTree | undefined;

  constructor(config: NodeConfig) {
    subscribe('modeChange', async (changed) => {
      if (changed !== mode.configuration || this.#tree) return;
      const { ConfigTree } = await import('./tree/ConfigTree');
      this.#tree ??= new ConfigTree(config);
    });
  }
}
