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
  if (!isHeading) endSearch(); // also below the page that is shown: the way back won't lead there any more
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
