import { type PageType, PageTypes } from '../libs/PageTypes';
import { skipPassedPage } from '../libs/skipPassedPage';
import { Permission } from '../types/Permission';
import type { Permissions } from '../types/Permissions';

export type BackSituation = {
  isDrawerShown: boolean;
  /** A dialog, a menu or another modal, or full screen. */
  isLayerOpen: boolean;
  /** Whether the user is choosing cameras for a search. */
  isSelecting: boolean;
  /** Whether one camera fills the page. */
  isInFocus: boolean;
  /** Whether the user is arranging the panels. */
  isEditing: boolean;
  /** Escape only takes away what lies open on the page. */
  mayLeavePage: boolean;
  currentPage: PageType;
  previousPage: PageType | undefined;
  permissions: Permissions;
};

type BackStep =
  | { kind: 'closeDrawer' | 'leaveToLayer' | 'endSelection' | 'closeFocus' | 'endEditing' }
  | { kind: 'stay' | 'exitFromRoot' | 'exitFromBottom' }
  | { kind: 'changePage'; page: PageType };

/** The one thing that a press of the back button or Escape does. */
export function decideBackStep(situation: BackSituation): BackStep {
  const { currentPage, previousPage, permissions } = situation;
  if (situation.isDrawerShown) return { kind: 'closeDrawer' };
  if (situation.isLayerOpen) return { kind: 'leaveToLayer' };
  if (situation.isSelecting) return { kind: 'endSelection' };
  if (situation.isInFocus) return { kind: 'closeFocus' };
  if (situation.isEditing) return { kind: 'endEditing' };
  if (!situation.mayLeavePage) return { kind: 'stay' };

  const canViewLive = permissions.hasPermission(Permission.live.base);
  const isRoot =
    currentPage === PageTypes.serverStartPage || (currentPage === PageTypes.configuration && !canViewLive);
  if (isRoot) return { kind: 'exitFromRoot' };

  const page = previousPage && skipPassedPage(previousPage);
  // A change to the page that is shown would leave the button without an effect for good.
  if (page && page !== currentPage) return { kind: 'changePage', page };
  if (canViewLive && currentPage !== PageTypes.live) return { kind: 'changePage', page: PageTypes.live };
  return { kind: 'exitFromBottom' };
}
