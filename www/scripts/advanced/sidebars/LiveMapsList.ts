import type { NodeConfig } from '../core/elements';

/** The maps of the loaded systems, in the left column. */
export class LiveMapsList {
  constructor(readonly config: NodeConfig) {}
}
