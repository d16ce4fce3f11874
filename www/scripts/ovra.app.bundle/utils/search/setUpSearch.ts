import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { USUAL_START } from '../../libs/search/SearchUtils';
import { toListedItems } from '../../stores/aggregators/listedItems';
import type { SearchItem } from '../../types/SearchItem';
import { permits } from '../permits';
import { openSetUpPage } from './openSetUpPage';

/**
 * Opens the page on which a search is set up, with what some panels show.
 *
 * @param start how many milliseconds before now it begins, as long as the user chooses no other start
 */
export function setUpSearch(items: readonly SearchItem[], start = USUAL_START): void {
  if (!permits('search', items)) return;
  SearchSelectionActions.setInitialSearch({ start, items: toListedItems(items) });
  openSetUpPage();
}
