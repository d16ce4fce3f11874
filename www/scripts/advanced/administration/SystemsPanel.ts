import type { ContainerConfig } from '../core/elements';

/** Shows one administration page at a time, and fetches each when it is first opened. */
export class SystemsPanel {
  constructor(readonly config: ContainerConfig) {}
}
