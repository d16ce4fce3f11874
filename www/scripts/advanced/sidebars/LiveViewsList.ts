import type { NodeConfig } from '../core/elements';

/** The views of the loaded systems, in the left column. One that is chosen fills the panels. */
export class LiveViewsList {
  constructor(readonly config: NodeConfig) {}
}
