import type { NodeConfig } from '../core/elements';

/** Says which client this is, and leads to the notices about what it is made of. */
export class AboutDialog {
  constructor(readonly config: NodeConfig) {}
}
