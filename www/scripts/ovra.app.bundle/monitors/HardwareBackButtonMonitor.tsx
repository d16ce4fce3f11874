/*
 * Turns a press of the back button or of Escape into one step, such as closing the drawer, ending
 * a mode, changing the page or leaving the application. While the component is mounted, `onPress`
 * holds the claim on the button. It gathers the state from the stores into plain values, lets
 * `decideBackStep` choose by them, and carries out the step chosen. Its result tells the caller
 * whether the press is used up.
 */
import { useEffect } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { Logger } from '../libs/Logger';
import { PageTypes } from '../libs/PageTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import { type BackPress, claimBackButton, isLayerOpen } from '../modals/openLayers';
import ApplicationStore from '../stores/ApplicationStore';
import ModalStore from '../stores/ModalStore';
import PanelStore from '../stores/PanelStore';
import PermissionsStore from '../stores/PermissionsStore';
import UiStateStore from '../stores/UiStateStore';
import { leaveFocus } from '../utils/search/leaveFocus';
import { decideBackStep } from './decideBackStep';

const logger = Logger.getLogger('HardwareBackButtonMonitor');

const { live, search, videoPush } = PanelGroupTypes;
/** On other pages a tap on a panel has no effect that could be taken back. */
const GROUPS_WITH_FOCUS = [live, search, videoPush];
/**
 * Serves both to look for the selection and to remove it, so the two cannot come to mean different
 * ones.
 */
const SEARCH_SELECTION = { id: live, selectionId: PanelSelectionTypes.search };

/** Gives the phone's back button its meaning on every page, and Escape the same as far as it stays there. */
export function HardwareBackButtonMonitor() {
  useEffect(() => claimBackButton(onPress), []);
  return null;
}

/** Returns whether it has used the press. */
function onPress(press: BackPress): boolean {
  // The stores are read at the time of the press, so the component needs no subscription and the
  // claim never has to be renewed.
  const currentPage = ApplicationStore.getCurrentPageInfo().pageId;
  const isLive = currentPage === PageTypes.live;
  // Group ids are compared with the page id, so a group counts only on the page of the same id. A
  // focus kept for search is ignored while live is shown.
  const groupInFocus = GROUPS_WITH_FOCUS.find((id) => id === currentPage && PanelStore.getFocusCamera(id));
  // Selecting and editing count on the live page only. Dialogs, modals and full screen are all one
  // kind of layer here, and only the back button may leave a page.
  const step = decideBackStep({
    isDrawerShown: ApplicationStore.getNavigationDrawerState(),
    isLayerOpen: isLayerOpen() || ModalStore.isModalDisplaying() || UiStateStore.getFullScreen(),
    isSelecting: isLive && PanelStore.getSelection(live, SEARCH_SELECTION.selectionId) !== undefined,
    isInFocus: groupInFocus !== undefined,
    isEditing: isLive && PanelStore.enableDnD(),
    mayLeavePage: press === 'backButton',
    currentPage,
    previousPage: ApplicationStore.getPreviousPage(),
    permissions: PermissionsStore.getAppPermissions(),
  });

  switch (step.kind) {
    case 'leaveToLayer':
    case 'stay':
      // Nothing has been done here, so the press is left to whoever else listens.
      return false;
    case 'closeDrawer':
      logger.debug('closing navigation drawer');
      ApplicationActions.showNavigationDrawer(false);
      break;
    case 'exitFromRoot':
      logger.debug('exiting: on configuration page with no live permissions');
      ApplicationActions.exitApplication();
      break;
    case 'endSelection':
      PanelActions.removeSelection(SEARCH_SELECTION);
      break;
    case 'closeFocus':
      logger.debug('close focus', groupInFocus);
      // Search has its own way out of a focus. For the other groups, setting the focus without a
      // camera clears it.
      if (groupInFocus === search) leaveFocus();
      else if (groupInFocus) PanelActions.setFocusCamera({ groupId: groupInFocus });
      break;
    case 'endEditing':
      PanelActions.setEnableDnD(false);
      break;
    case 'exitFromBottom':
      logger.debug('exiting: on bottom of page stack, live or no live permissions');
      ApplicationActions.exitApplication();
      break;
    case 'changePage':
      logger.debug('navigate to previous page', step.page);
      ApplicationActions.changePage(step.page);
  }
  return true;
}
