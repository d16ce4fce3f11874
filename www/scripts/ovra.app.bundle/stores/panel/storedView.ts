import { isScrollViewName, toClientView } from '../../libs/video/PanelGroupUtils';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import StatusStore from '../StatusStore';
import type { PanelGroup } from './PanelGroup';

/** What a group shows, together with what it is waiting for. */
export function getStoredView(group: PanelGroup): ClientView {
  const { name } = group.layout;
  if (!isScrollViewName(name)) return toClientView(name, group);
  const view = toClientView(name, { ...group, cameras: getOwnOfScrollView(group) });
  // There, the number of a camera that is away goes to another one, and two of the same number would count as one.
  return { ...view, items: view.items.map((item, index) => ({ ...item, index })) };
}

/**
 * The scroll view shows every camera anyway. Of thousands, only those are worth writing down at each change that show
 * what the user has chosen, and those on the screen, whose recorders the next start brings up first.
 */
function getOwnOfScrollView({ cameras }: PanelGroup): readonly LiveCamera[] {
  const onScreen = StatusStore.getVisiblePanels();
  return cameras.filter(({ slot, roi, digitalPtzView }) => roi || digitalPtzView || onScreen.includes(slot));
}
