import type { Layout } from '../../api-v2/video/Layout';
import type { Chosen, PanelItem } from '../core/records';

/** What one mode shows, also while another one does. */
export type Wall = {
  layout: Layout;
  /** By panel index; -1 is an empty panel. */
  items: (PanelItem | -1)[];
  /** The panel that fills the whole room, if one does. */
  zoomed: number | undefined;
  /** What the user has chosen there, the last one first. */
  chosen: readonly Chosen[];
};

export const createWall = (layout: Layout): Wall => ({
  layout,
  items: [],
  zoomed: undefined,
  chosen: [],
});
