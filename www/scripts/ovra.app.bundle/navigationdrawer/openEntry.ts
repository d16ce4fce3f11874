import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { PageTypes } from '../libs/PageTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';
import { endSearch } from '../utils/search/endSearch';
import type { NavEntry } from './NAV_STRUCTURE';

const { live } = PanelGroupTypes;

/** Ends what the user was in the middle of, and opens the entry's page if it has one. */
export function openEntry({ page, children }: NavEntry): void {
  const currentPage = ApplicationStore.getCurrentPageInfo().pageId;
  const isHeading = children !== undefined;
  // Whoever stays on the playback page would be left there with nothing to play.
  if (!isHeading && page !== currentPage) endSearch();
  for (const { id } of PanelStore.getSelections(live)) {
    PanelActions.removeSelection({ id: live, selectionId: id });
  }
  if (isHeading) return;

  // The cameras are chosen for the live page, so the way back leads there.
  if (
    page === PageTypes.cameras &&
    currentPage !== PageTypes.live &&
    PanelStore.getCameras(live).length > 0
  ) {
    ApplicationActions.changePage(PageTypes.live);
  }
  ApplicationActions.changePage(page);
  ApplicationActions.resetBackButtonQueue();
}
