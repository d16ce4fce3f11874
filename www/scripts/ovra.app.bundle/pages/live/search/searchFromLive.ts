import ApplicationActions from '../../../actions/ApplicationActions';
import PanelActions from '../../../actions/PanelActions';
import {
  fitsOneSearch,
  readSelection,
  type SearchContent,
  suggestSelection,
  toSearchItems,
} from '../../../libs/search/liveSelection';
import { maxSearchPanelCount, maxSearchPanelCountNotification } from '../../../libs/search/SearchUtils';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import { PanelSelectionTypes } from '../../../libs/video/PanelSelectionTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import { toListedItems } from '../../../stores/aggregators/listedItems';
import ClockStore from '../../../stores/ClockStore';
import PanelStore from '../../../stores/PanelStore';
import StatusStore from '../../../stores/StatusStore';
import type { SearchItem } from '../../../types/SearchItem';
import { setUpSearch } from '../../../utils/search/setUpSearch';
import { startSearch } from '../../../utils/search/startSearch';
import { getLiveContent } from './liveContent';

const { live } = PanelGroupTypes;
const SELECTION = { id: live, selectionId: PanelSelectionTypes.search };

/** Seconds that are searched where the user has chosen no span: half a shift. */
const USUAL_SPAN = 4 * 60 * 60;

/** What the user is choosing from it, if that is going on. */
export const getLiveSelection = () => PanelStore.getSelection(live, SELECTION.selectionId);

export const endLiveSelection = () => PanelActions.removeSelection(SELECTION);

/** Searches all that the live page shows. Where one search can't hold it, the user chooses. */
export function searchLive(): void {
  const content = getLiveContent();
  if (!fitsOneSearch(content, maxSearchPanelCount())) {
    beginLiveSelection(content);
    return;
  }
  const items = toSearchItems(content);
  const end = ClockStore.getNow(items[0]?.serverKey);
  const start = new Date(end);
  start.setSeconds(start.getSeconds() - USUAL_SPAN); // by the clock on the wall, also when that has been changed
  startSearch({ items, start, end });
}

function beginLiveSelection(content: SearchContent): void {
  const { selection, isOverLimit } = suggestLiveSelection(content);
  if (isOverLimit) ApplicationActions.setSnackbar({ message: maxSearchPanelCountNotification() });
  PanelActions.setSelection({ ...SELECTION, ...selection });
}

function suggestLiveSelection(content: SearchContent) {
  const firstOnScreen = PanelStore.isScrollView() ? StatusStore.getStartIndex() : undefined;
  return suggestSelection(content, maxSearchPanelCount(), firstOnScreen);
}

/** What one search can hold of all that the live page shows: where somebody begins who has chosen nothing yet. */
export function suggestLiveItems(): readonly SearchItem[] {
  const content = getLiveContent();
  const { selection } = suggestLiveSelection(content);
  return toListedItems(toSearchItems(readSelection(selection, content.panels)));
}

/** Searches what the user has chosen. Without a usual span, the page on which a search is set up asks for one. */
export function searchLiveSelection(): void {
  const selection = getLiveSelection();
  if (!selection) return;
  const items = toSearchItems(readSelection(selection, PanelStore.getCameras(live)));
  endLiveSelection();
  if (items.length === 0) return;

  const span = ApplicationStore.getSearchDuration();
  if (span > 0) {
    const end = ClockStore.getNow(items[0]?.serverKey);
    startSearch({ items, start: new Date(end.getTime() - span * 1000), end });
  } else {
    setUpSearch(items, USUAL_SPAN * 1000);
  }
}
