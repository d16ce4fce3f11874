import type { PanelIndex } from '../core/messages';

/** The buttons below the frames of a thumbnail search, for one panel. */
export class ThumbnailControlBar {
  constructor(readonly config: { panelNode: HTMLElement; panelId: PanelIndex; signal?: AbortSignal }) {}
}
