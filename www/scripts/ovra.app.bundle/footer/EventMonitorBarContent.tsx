/*
 * Draws the bar with the way to the event list, a status line, and the buttons that restore, pause
 * and end. What it shows is read from EventMonitoringStore in a single useStores call. The buttons
 * change nothing here but call actions or the restore helpers, and the bar is drawn again when the
 * store's values change. While events come in, the status line is left to SpokenEvents.
 */
import { useEffect } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { Icons } from '../common/icons/Icons';
import { classNames } from '../libs/classNames';
import { PageTypes } from '../libs/PageTypes';
import { useStores } from '../libs/useStores';
import { enterPart } from '../modals/focus';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { restoreOwnSound, restoreOwnView } from '../utils/restoreOwnView';
import styles from './EventMonitorBarContent.module.css';
import { EventMonitorBarEventsButton } from './EventMonitorBarEventsButton';
import { EventMonitorBarIconButton } from './EventMonitorBarIconButton';
import { SpokenEvents } from './SpokenEvents';

/**
 * The button for this is disabled while the store has no live page.
 */
function restoreAll(): void {
  restoreOwnView();
  restoreOwnSound();
}

/** The buttons of event monitoring, and whether events come at all. */
export function EventMonitorBarContent() {
  const { hasList, receivedEvents, hasGap, isPlaying, canRestore, isReceiving } = useStores(() => {
    const events = EventMonitoringStore.getReceivedEvents();
    // The fallback for hasList counts only when there is no active profile: two received events
    // then give true, and none gives false. A profile that says false hides the list even if
    // events are there.
    return {
      // While no recorder tells of the profile, what has come before can still be read.
      hasList: EventMonitoringStore.getActiveProfile()?.showEventsList ?? events.length > 0,
      receivedEvents: events,
      hasGap: EventMonitoringStore.getState().gap !== undefined,
      isPlaying: EventMonitoringStore.isPlaying(),
      canRestore: EventMonitoringStore.hasLivePage(),
      isReceiving: EventMonitoringStore.isReceiving(),
    };
  });
  // Runs once, when the bar mounts. The function is passed as it is, so whatever cleanup it
  // returns runs when the bar goes.
  useEffect(enterPart, []);
  // The status paragraph stays in place and only its contents change, because screen readers
  // report changes in a live region that they already know.
  return (
    <div className={styles.bar}>
      <EventMonitorBarEventsButton
        show={hasList}
        receivedEvents={receivedEvents}
        hasNote={hasGap}
        onTap={() => ApplicationActions.changePage(PageTypes.eventMonitoringEvents)}
      />
      {/* Only what comes is read out, not once more what was there. */}
      <p
        className={classNames(styles.message, !isReceiving && styles.seen)}
        role="status"
        aria-atomic={false}
      >
        {isReceiving ? <SpokenEvents /> : KZ._('Events are not being received.')}
      </p>
      <div className={styles.buttons}>
        <EventMonitorBarIconButton
          icon={Icons.arrowLeft}
          label={KZ._('Restore')}
          disabled={!canRestore}
          onTap={restoreAll}
        />
        <EventMonitorBarIconButton
          icon={isPlaying ? Icons.pause : Icons.play}
          label={isPlaying ? KZ._('Pause') : KZ._('Play')}
          onTap={() => EventMonitoringActions.setPlaying(!isPlaying)}
        />
        <EventMonitorBarIconButton
          icon={Icons.clear}
          label={KZ._('End event monitoring')}
          onTap={() => EventMonitoringActions.deleteActiveProfile()}
        />
      </div>
    </div>
  );
}
