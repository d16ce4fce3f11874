import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SearchActions, { type SearchItem, type SearchRequest } from '../actions/SearchActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';
import type { ArchiveTarget } from '../types/ArchiveTarget';

type State = {
  items: readonly SearchItem[];
  end?: Date;
  archiveTarget?: ArchiveTarget;
  request: RequestStatusType;
  /** What the recorder has opened. */
  search?: KZWEB2.Search;
  isSpeedSearch: boolean;
  /** Hours by which the times shown are off UTC; missing for those of this device. */
  gmtOffset?: number;
};

/** The search for recorded video that is being set up or played. */
class SearchStoreModel extends StoreModel<State> {
  constructor() {
    super({ items: [], request: RequestStatusTypes.notRequested, isSpeedSearch: false });
    this.bindListeners({
      onGetSearch: SearchActions.getSearch,
      onSeekLegacySearchSuccess: SearchActions.seekLegacySearchSuccess,
      onSetSpeedSearch: SearchActions.setSpeedSearch,
      onClearSearch: SearchActions.clearSearch,
      recycle: ApplicationActions.resetAllData,
    });
  }

  onGetSearch({ items, end, archiveTarget }: SearchRequest) {
    this.setState({ items, end, archiveTarget, request: RequestStatusTypes.pending, search: undefined });
  }

  onSeekLegacySearchSuccess(search: KZWEB2.Search) {
    this.setState({ search });
  }

  onSetSpeedSearch(isSpeedSearch: boolean) {
    this.setState({ isSpeedSearch });
  }

  onClearSearch() {
    this.recycle();
  }

  static getItems(): readonly SearchItem[] {
    return SearchStore.getState().items;
  }

  static getSearch(): KZWEB2.Search | undefined {
    return SearchStore.getState().search;
  }

  /** The recorder's id of the search that is played. */
  static getNvrSearchId(): string | undefined {
    return SearchStore.getSearch()?.searchId;
  }

  static getArchiveTarget(): ArchiveTarget | undefined {
    return SearchStore.getState().archiveTarget;
  }

  /** The end of the span that is shown. */
  static getDisplayEnd(): Date | undefined {
    return SearchStore.getState().end;
  }

  static getSpeedSearch(): boolean {
    return SearchStore.getState().isSpeedSearch;
  }

  static getSearchGmtOffset(): number | undefined {
    return SearchStore.getState().gmtOffset;
  }

  /** How far the request for what was recorded has come. */
  static getRequestState(): RequestStatusType {
    return SearchStore.getState().request;
  }
}

const SearchStore = appFlux.createStore(SearchStoreModel, 'SearchStore');
export default SearchStore;
