import type { Searched } from '../core/records';
import { SearchClock } from '../core/SearchClock';
import { searchMode } from '../core/types';
import { state } from './state';

/** The search that the user sees. Thumbnails show one camera: of a search with several, there are none. */
export function getSearched(): Searched | undefined {
  const { searched, modes } = state;
  return modes.search === searchMode.thumbnail && searched?.cameras.length !== 1 ? undefined : searched;
}

const clockOfBrowser = new SearchClock();

/** Tells the times in the messages of a search. */
export const getSearchClock = (): SearchClock => state.searched?.clock ?? clockOfBrowser;
