import { Camera } from '../../api-v2/video/Camera';
import { searchMode } from '../core/types';
import { getSearched } from '../state/searched';
import { state } from '../state/state';
import { isPlayerShown } from './run/panels';
import { type Input, isSame } from './sourceOf';

/** What the user sees and hears of the search. */
export function listSelected(): Input[] {
  const searched = getSearched();
  if (!searched) return [];
  const isHeard = (input: Input) => state.selected.has(input);
  return [...searched.cameras.filter(isSeen), ...searched.audioInputs.filter(isHeard)];
}

/** A panel that fills the room hides the cameras of all others. */
function isSeen(camera: Camera): boolean {
  const { modes, currentPanelItems, selected } = state;
  if (modes.search === searchMode.thumbnail) return true;
  const { items, zoomedPanel = -1 } = currentPanelItems;
  const zoomed = isPlayerShown() && items[zoomedPanel];
  return zoomed instanceof Camera ? isSame(zoomed, camera) : selected.has(camera);
}
