import type { PanelItem } from '../core/records';
import { state } from '../state/state';

/** What can be seen in the panels: all that they hold, or only what fills the room. */
export function listShown(): { readonly panel: number; readonly item: PanelItem }[] {
  const { items, zoomedPanel } = state.currentPanelItems;
  return items.flatMap((item, panel) => {
    const isSeen = zoomedPanel === undefined || zoomedPanel === panel;
    return item !== -1 && isSeen ? { panel, item } : [];
  });
}
