import { isNewSearch, type SearchRequest, type SearchResult } from '../../actions/SearchActions';
import { LARGEST_LAYOUT } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getLayoutForNumCameras } from '../../libs/video/VideoUtils';
import { withoutView } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { isCamera } from '../../types/SearchItem';
import SearchStore from '../SearchStore';
import { withViewsOfSearch } from './digitalPtz';
import { withCameras } from './groupChanges';
import { changeGroup, getGroup, type PanelState } from './PanelState';

/* The panels of the search page show whatever is searched. */

const { search } = PanelGroupTypes;

/** The same cameras stay as they are: also who looks at one of them closely goes on with that. */
export function showSearched(state: PanelState, request: SearchRequest): PanelState {
  if (!isNewSearch(request)) return state;
  const cameras = request.items.filter(isCamera).map((item, slot) => ({ camera: withoutView(item), slot }));
  const layout = getLayoutForNumCameras(cameras.length) ?? LARGEST_LAYOUT;
  const group = { ...getGroup(state, search), layout, seek: undefined, focus: undefined, playbackSpeed: 0 };
  return changeGroup(state, search, withCameras(group, cameras));
}

/** A digital-PTZ view of the live page stays there: the search has made its own, wherever it could. */
export function takeViews(state: PanelState, result: SearchResult): PanelState {
  if (result.isContinousSearch || !result.nvr.search) return state;
  if (result.isSuccessor) return followSearch(state);
  const searched = SearchStore.getItems().filter(isCamera);
  const { cameras } = getGroup(state, search);
  return changeGroup(state, search, { cameras: withViewsOfSearch(cameras, searched, result) });
}

/** Views end with the search in which they were made, and so are wanted anew in the one that is played now. */
export function followSearch(state: PanelState): PanelState {
  const searchId = SearchStore.getNvrSearchId();
  const { cameras } = getGroup(state, search);
  if (!searchId || !cameras.some(({ digitalPtzView }) => digitalPtzView)) return state;
  const follow = (shown: LiveCamera) =>
    shown.digitalPtzView ? { ...shown, digitalPtzSearch: searchId } : shown;
  return changeGroup(state, search, { cameras: cameras.map(follow) });
}

export const clear = (state: PanelState): PanelState =>
  changeGroup(state, search, { ...withCameras(getGroup(state, search), []), playbackSpeed: 0 });
