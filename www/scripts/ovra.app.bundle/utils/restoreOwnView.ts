import EventMonitoringActions from '../actions/EventMonitoringActions';
import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import PanelStore from '../stores/PanelStore';
import { clearTheWay } from './clearTheWay';

/** Ends the event on the live page. The user's own view, which is back then, stays until the next event. */
export function restoreOwnView(): void {
  if (PanelStore.isLiveAside()) {
    clearTheWay(PanelGroupTypes.live);
    EventMonitoringActions.restoreLive();
  }
  EventMonitoringActions.deleteActiveProfileEvent('picture');
}

/** The same for what the user hears. */
export function restoreOwnSound(): void {
  EventMonitoringActions.hearEvent({});
  EventMonitoringActions.deleteActiveProfileEvent('sound');
}

/** Ends a tour, or whatever else passes on the live page. What the user has arranged is back. */
export function restoreArrangement(): void {
  clearTheWay(PanelGroupTypes.live);
  TourActions.removeTour(PanelGroupTypes.live);
  PanelActions.restoreArrangement();
}
