import type { NodeConfig } from '../core/elements';

/** Names the section of the left column, and asks it to sort itself. */
export class LeftNavTitle {
  constructor(readonly config: NodeConfig) {}
}
