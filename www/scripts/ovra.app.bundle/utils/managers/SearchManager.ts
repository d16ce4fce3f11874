import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import { appFlux } from '../../libs/appFlux';

/** Runs every search that is asked for. */
export class SearchManager {
  readonly cleanup = appFlux.listenTo(SearchActions.getSearch, (request) => void this.#run(request));

  async #run(request: SearchRequest): Promise<void> {
    const { runSearch } = await import('../search/runSearch');
    const outcome = await runSearch(request);
    if (typeof outcome === 'string') SearchActions.searchFailed(outcome);
    else SearchActions.searchRetrieved(outcome);
  }
}
