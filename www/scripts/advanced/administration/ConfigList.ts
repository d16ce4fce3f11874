import type { NodeConfig } from '../core/elements';

/** The tree of administration pages, in the left column. */
export class ConfigList {
  constructor(readonly config: NodeConfig) {}
}
