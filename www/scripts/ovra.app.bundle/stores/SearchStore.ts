import ApplicationActions from '../actions/ApplicationActions';
import SearchActions, { type SearchItem } from '../actions/SearchActions';
import { appFlux, StoreModel } from '../libs/appFlux';

type State = { items: readonly SearchItem[] };

/** The search for recorded video that is being set up or played. */
class SearchStoreModel extends StoreModel<State> {
  constructor() {
    super({ items: [] });
    this.bindListeners({
      onGetSearch: SearchActions.getSearch,
      onClearSearch: SearchActions.clearSearch,
      recycle: ApplicationActions.resetAllData,
    });
  }

  onGetSearch({ items }: State) {
    this.setState({ items });
  }

  onClearSearch() {
    this.recycle();
  }

  static getItems(): readonly SearchItem[] {
    return SearchStore.getState().items;
  }
}

const SearchStore = appFlux.createStore(SearchStoreModel, 'SearchStore');
export default SearchStore;
