import type { NodeConfig } from '../core/elements';

/** The dialog that steers a camera. */
export class PtzControlsDialog {
  constructor(readonly config: NodeConfig) {}
}
