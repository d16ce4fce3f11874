import { appFlux } from '../libs/appFlux';
import type { ListSearchEntry } from '../libs/search/ListSearchEntry';
import type { ListSearchSortOption } from '../types/ListSearchSortOptions';

/** Which events are listed. */
export type ListSearchFilterOptions = { readonly motion: boolean; readonly alarm: boolean };

export type ListSearchThumbnail = {
  item: ListSearchEntry;
  /** A data URL. */
  thumb: string;
};

/** What can happen on the page that lists the events of a search. */
class ListSearchPageActionSet {
  updateFilterOptions(options: ListSearchFilterOptions) {
    return options;
  }

  updateFilterSortOption(option: ListSearchSortOption) {
    return option;
  }

  showFilterDialog(isShown: boolean) {
    return isShown;
  }

  setThumbnail(thumbnail: ListSearchThumbnail) {
    return thumbnail;
  }
}

const ListSearchPageActions = appFlux.createActions(ListSearchPageActionSet, 'ListSearchPageActions');
export default ListSearchPageActions;
