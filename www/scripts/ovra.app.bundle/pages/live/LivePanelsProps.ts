import type { PanelHandler } from '../../panels/Panel';

/** What the live page tells whatever shows its panels. */
export type LivePanelsProps = {
  /** The panel group. */
  id: string;
  /** The panel in focus. */
  expandedPanel?: number;
  onPanelTap?: PanelHandler;
  onTapHold: PanelHandler;
};
