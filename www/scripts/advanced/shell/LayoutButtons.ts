import type { ContainerConfig } from '../core/elements';

/** Offers the panel layouts in the tool bar. */
export class LayoutButtons {
  constructor(readonly config: ContainerConfig) {}
}
