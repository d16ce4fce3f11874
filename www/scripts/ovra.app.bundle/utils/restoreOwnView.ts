import EventMonitoringActions from '../actions/EventMonitoringActions';
import TourActions from '../actions/TourActions';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import EventMonitoringStore from '../stores/EventMonitoringStore';

/** Ends the event on the live page. The user's own view, which is back then, stays until the next event. */
export function restoreOwnView(): void {
  TourActions.removeTour(PanelGroupTypes.live);
  EventMonitoringStore.getRestoreAction()?.();
  EventMonitoringActions.deleteActiveProfileEvent();
}
