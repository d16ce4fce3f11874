import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { PageTypes } from '../../libs/PageTypes';
import { toListedItems } from '../../stores/aggregators/listedItems';
import type { SearchItem } from '../../types/SearchItem';
import { permits } from '../permits';

/** Opens the page on which a search is set up, with what some panels show and a start in the device's own time. */
export function setUpSearch(items: readonly SearchItem[], start: Date): void {
  if (!permits('search', items)) return;
  SearchSelectionActions.setInitialSearch({ start, items: toListedItems(items) });
  ApplicationActions.changePage(PageTypes.searchSelection);
}
