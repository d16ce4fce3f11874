import EventMonitoringActions from '../actions/EventMonitoringActions';
import EventMonitoringStore from '../stores/EventMonitoringStore';

/** Ends the event on the live page. The user's own view, which is back then, stays until the next event. */
export function restoreOwnView(): void {
  EventMonitoringStore.getRestoreAction()?.();
  EventMonitoringActions.deleteActiveProfileEvent('picture');
}

/** The same for what the user hears. */
export function restoreOwnSound(): void {
  EventMonitoringActions.hearEvent({});
  EventMonitoringActions.deleteActiveProfileEvent('sound');
}
