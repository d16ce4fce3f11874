import type { ContainerConfig } from '../core/elements';

/** Lays out the panels, and remembers what each one shows. */
export class PanelManager {
  constructor(readonly config: ContainerConfig) {}
}
