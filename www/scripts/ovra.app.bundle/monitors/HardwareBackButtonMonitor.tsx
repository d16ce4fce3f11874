import { useEffect } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import { Logger } from '../libs/Logger';
import { getPanelGroupForPageType } from '../libs/video/PanelGroupTypes';
import { claimBackButton, isLayerOpen } from '../modals/openLayers';
import ApplicationStore from '../stores/ApplicationStore';
import store from '../stores/container';
import { shouldDisplayAddServerAlert } from '../stores/container/app';
import ModalStore from '../stores/ModalStore';
import PanelStore from '../stores/PanelStore';
import PermissionsStore from '../stores/PermissionsStore';
import { decideBackStep } from './decideBackStep';

const logger = Logger.getLogger('HardwareBackButtonMonitor');

/** Gives the phone's back button its meaning on every page. */
export function HardwareBackButtonMonitor() {
  useEffect(() => claimBackButton(onPress), []);
  return null;
}

/** Returns whether it has used the press. */
function onPress(): boolean {
  const currentPage = ApplicationStore.getCurrentPageInfo().pageId;
  const groupId = getPanelGroupForPageType(currentPage);
  const step = decideBackStep({
    isDrawerShown: ApplicationStore.getNavigationDrawerState(),
    isLayerOpen: isLayerOpen() || ModalStore.isModalDisplaying(),
    isInFocus: Boolean(PanelStore.getFocusCamera(groupId)?.camera),
    currentPage,
    previousPage: ApplicationStore.getPreviousPage(),
    permissions: PermissionsStore.getAppPermissions(),
    isPromptDue: shouldDisplayAddServerAlert(store.getState()),
  });

  // Deferred: the playback page has to be gone before its search is.
  if ('clearsSearch' in step && step.clearsSearch) SearchActions.clearSearch.defer();
  switch (step.kind) {
    case 'leaveToLayer':
      return false;
    case 'closeDrawer':
      logger.debug('closing navigation drawer');
      ApplicationActions.showNavigationDrawer(false);
      break;
    case 'exitFromRoot':
      logger.debug('exiting: on configuration page with no live permissions');
      ApplicationActions.exitApplication();
      break;
    case 'closeFocus':
      logger.debug('close focus', groupId);
      PanelActions.setFocusCamera({ groupId });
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
