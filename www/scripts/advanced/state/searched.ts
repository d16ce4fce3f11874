import { type Clock, deviceClock } from '@brinmoor/recordings';
import type { Searched } from '../core/records';
import { searchMode } from '../core/types';
import { state } from './state';

/** The search that the user sees. Thumbnails show one camera: of a search with several, there are none. */
export function getSearched(): Searched | undefined {
  const { searched, modes } = state;
  return modes.search === searchMode.thumbnail && searched?.cameras.length !== 1 ? undefined : searched;
}

/** By which the user reads the times of the search in effect. */
export const getSearchClock = (): Clock => state.searched?.clock ?? deviceClock;
