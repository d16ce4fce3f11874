import type { NodeConfig } from '../core/elements';

/** The cameras of the loaded systems, in the left column. */
export class LiveInputsList {
  constructor(readonly config: NodeConfig) {}
}
