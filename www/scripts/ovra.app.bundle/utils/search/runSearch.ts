/*
 * Asks the recorder for a search and its metadata at the same time, and joins both answers into
 * one result without any part from the cloud archive. Failures come back as text, so the caller
 * tells them by their type.
 */
import * as KZWEB2 from '../../../api-v2';
import type { SearchRequest, SearchResult } from '../../actions/SearchActions';
import { Metadata } from '../../libs/search/Metadata';
import { AudioDevice } from '../../types/AudioDevice';
import { recorderCameraOf } from '../../types/Camera';

/** Makes one attempt at a search. Gives the reason when it fails. */
export async function runSearch(request: SearchRequest): Promise<SearchResult | string> {
  const { items, start, end } = request;
  // A camera without a recorder camera adds nothing to the inputs, though it stays among the items
  // of the result.
  const inputs = items.flatMap((item) =>
    item instanceof AudioDevice ? item.source : (recorderCameraOf(item) ?? []),
  );
  const [search, metadata] = await Promise.all([
    new Promise<KZWEB2.Search | string>((resolve) =>
      KZWEB2.getSearch(({ errorText }, found) => resolve(found ?? errorText), inputs, start, end),
    ),
    new Promise<KZWEB2.Metadata | string>((resolve) =>
      KZWEB2.getMetadata(({ errorText }, found) => resolve(found ?? errorText), inputs, start, end),
    ),
  ]);
  // Where both requests fail, the reason of the search is the one that is given.
  if (typeof search === 'string') return search;
  if (typeof metadata === 'string') return metadata;
  return {
    ...request,
    digitalPtz: new Map(),
    nvr: { search, metadata },
    cloudArchive: { success: true, metadata: null, target: null, macToIdMap: null },
    model: Metadata.fromSourceData(start, end, items, metadata),
    nvrHasResults: search.frames > 0,
    cloudHasResults: false,
  };
}
