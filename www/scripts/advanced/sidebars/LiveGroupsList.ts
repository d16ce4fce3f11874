import type { NodeConfig } from '../core/elements';

/** The groups of the loaded systems, in the left column. One that is chosen fills the panels. */
export class LiveGroupsList {
  constructor(readonly config: NodeConfig) {}
}
