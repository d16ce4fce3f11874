import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { ArchiveTarget } from '../types/ArchiveTarget';
import type { AudioDevice } from '../types/AudioDevice';
import type { Camera } from '../types/Camera';

export type SearchItem = Camera | AudioDevice;

/** What is searched, and in which span. */
export type SearchRequest = {
  /** All of one recorder. */
  items: readonly SearchItem[];
  start: Date;
  end: Date;
  /** Of the pictures, 1 to 10. */
  quality?: number;
  /** The cloud that is searched as well. */
  archiveTarget?: ArchiveTarget;
};

export type SearchOptions = {
  /** Whether times are shown as they are at the recorder, and not as they are here. */
  useServerTime: boolean;
};

export type LegacySeek = { time: Date; end: Date; items: readonly SearchItem[] };

/** What can happen to the search for recorded video. */
class SearchActionSet {
  setOptions(options: SearchOptions) {
    return options;
  }

  /** Searches the recordings and plays what is found. */
  getSearch(request: SearchRequest) {
    return request;
  }

  /** Has an older web service begin anew at another time, since it can't be asked for a picture by its time. */
  seekLegacySearch(seek: LegacySeek) {
    return seek;
  }

  /** Begins or ends the quick drag through the recording, for which all players stand still. */
  setSpeedSearch(isActive: boolean) {
    return isActive;
  }

  seekLegacySearchSuccess(search: KZWEB2.Search) {
    return search;
  }

  clearSearch() {
    return {};
  }
}

const SearchActions = appFlux.createActions(SearchActionSet, 'SearchActions');
export default SearchActions;
