import type { NodeConfig } from '../core/elements';

/** Makes an element of the page a dialog that stays open beside the video. */
export class Dialog {
  constructor(readonly config: NodeConfig & { name: string }) {}
}
