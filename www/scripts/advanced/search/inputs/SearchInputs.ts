import type { NodeConfig } from '../../core/elements';

/** The tree of cameras and microphones that a search can have. */
export class SearchInputs {
  constructor(readonly config: NodeConfig) {}
}
