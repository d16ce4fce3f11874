/*
 * Keeps the filter, the sort order and the state of the filter dialog for a list of search
 * results, along with the thumbnails loaded for it. The settings outlast a search and go back to
 * their defaults with a reset of all data, while the thumbnails are dropped whenever a search is
 * started or cleared. Thumbnails are written and read by `getEntryId`, so any object that yields
 * the same id finds the same picture.
 */
import ApplicationActions from '../actions/ApplicationActions';
import ListSearchPageActions, {
  type ListSearchFilterOptions,
  type ListSearchThumbnail,
} from '../actions/ListSearchPageActions';
import SearchActions from '../actions/SearchActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { getEntryId, type ListSearchEntry } from '../libs/search/ListSearchEntry';
import { type ListSearchSortOption, ListSearchSortOptions } from '../types/ListSearchSortOptions';

type State = {
  filterOptions: ListSearchFilterOptions;
  filterSortOption: ListSearchSortOption;
  showFilterDialog: boolean;
  /** Those of the present search as data URLs, by the ids of their entries. */
  thumbnails: ReadonlyMap<string, string>;
};

/** How the events of searches are listed, and the pictures that the list has loaded. */
class ListSearchPageStoreModel extends StoreModel<State> {
  constructor() {
    super({
      filterOptions: { motion: true, alarm: true },
      filterSortOption: ListSearchSortOptions.start,
      showFilterDialog: false,
      thumbnails: new Map(),
    });
    this.bindListeners({
      onUpdateFilterOptions: ListSearchPageActions.updateFilterOptions,
      onUpdateFilterSortOption: ListSearchPageActions.updateFilterSortOption,
      onShowFilterDialog: ListSearchPageActions.showFilterDialog,
      onSetThumbnail: ListSearchPageActions.setThumbnail,
      onGetSearch: SearchActions.getSearch,
      onClearSearch: SearchActions.clearSearch,
      recycle: ApplicationActions.resetAllData,
    });
  }

  /**
   * Replaces the options as a whole, so the payload must hold those that stay the same, too.
   */
  onUpdateFilterOptions(filterOptions: ListSearchFilterOptions) {
    this.setState({ filterOptions });
  }

  onUpdateFilterSortOption(filterSortOption: ListSearchSortOption) {
    this.setState({ filterSortOption });
  }

  onShowFilterDialog(showFilterDialog: boolean) {
    this.setState({ showFilterDialog });
  }

  onSetThumbnail({ item, thumb }: ListSearchThumbnail) {
    // A copy of the map, since one that was read from the state earlier must not change, and a new
    // reference shows that there is news. A second picture for the same entry takes the place of
    // the first.
    this.setState({ thumbnails: new Map(this.state.thumbnails).set(getEntryId(item), thumb) });
  }

  /** An extension of the search counts as well. */
  onGetSearch() {
    this.setState({ thumbnails: new Map() });
  }

  /** There may be hundreds, and the next search may be a long way off. */
  onClearSearch() {
    this.setState({ thumbnails: new Map() });
  }

  static getFilterOptions(): ListSearchFilterOptions {
    return ListSearchPageStore.getState().filterOptions;
  }

  static getFilterSortOption(): ListSearchSortOption {
    return ListSearchPageStore.getState().filterSortOption;
  }

  static getFilterDialogState(): boolean {
    return ListSearchPageStore.getState().showFilterDialog;
  }

  /**
   * Gives `undefined` as long as no picture has been set for the entry in the present search.
   */
  static getThumbnail(item: ListSearchEntry): string | undefined {
    return ListSearchPageStore.getState().thumbnails.get(getEntryId(item));
  }
}

const ListSearchPageStore = appFlux.createStore(ListSearchPageStoreModel, 'ListSearchPageStore');
export default ListSearchPageStore;
