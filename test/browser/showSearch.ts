import { onTestFinished } from 'vitest';
import SearchActions, {
  type SearchRequest,
  type SearchResult,
} from '../../www/scripts/ovra.app.bundle/actions/SearchActions';
import { Metadata } from '../../www/scripts/ovra.app.bundle/libs/search/Metadata';

type Found = Partial<Pick<SearchResult, 'nvr' | 'cloudArchive'>>;

/** What a search is told that has found this. */
export function createSearchResult(request: SearchRequest, found: Found = {}): SearchResult {
  const nvr = found.nvr ?? { metadata: null, search: null };
  const cloudArchive = found.cloudArchive ?? {
    success: true,
    unanswered: [],
    refused: [],
    metadata: null,
    target: null,
    macToIdMap: null,
  };
  const { start, end, items } = request;
  return {
    ...request,
    digitalPtz: new Map(),
    nvr,
    cloudArchive,
    model: Metadata.fromSourceData(start, end, items, nvr.metadata, cloudArchive.metadata),
    nvrHasResults: (nvr.search?.frames ?? 0) > 0,
    cloudHasResults: cloudArchive.metadata !== null,
  };
}

/** Lets the application know a search and what it has found, without asking a web service. It ends with the test. */
export function showSearch(request: SearchRequest, found?: Found): void {
  SearchActions.getSearch(request);
  SearchActions.searchRetrieved(createSearchResult(request, found));
  onTestFinished(() => SearchActions.clearSearch());
}
