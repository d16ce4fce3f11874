import type { PanelIndex } from '../../core/messages';

export type PanelPtzConfig = { panelNode: HTMLElement; panelId: PanelIndex; signal?: AbortSignal };

/** Lies over the picture of one panel, and steers what it shows. */
export class PanelPtz {
  constructor(readonly config: PanelPtzConfig) {}
}
