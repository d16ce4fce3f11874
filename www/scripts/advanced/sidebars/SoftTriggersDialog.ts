import type { NodeConfig } from '../core/elements';

/** The table of soft triggers, in a dialog beside the video. */
export class SoftTriggersDialog {
  constructor(readonly config: NodeConfig) {}
}
