import EventMonitoringActions from '../actions/EventMonitoringActions';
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
