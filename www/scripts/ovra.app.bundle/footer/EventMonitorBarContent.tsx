import { uniq } from 'es-toolkit';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { Icons } from '../common/icons/Icons';
import textStyles from '../common/texts.module.css';
import { classNames } from '../libs/classNames';
import { PageTypes } from '../libs/PageTypes';
import { useStores } from '../libs/useStores';
import { enterPart } from '../modals/focus';
import { getSourceNameForLink, getSourceString } from '../stores/aggregators/EventMonitorUtils';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { restoreOwnSound, restoreOwnView } from '../utils/restoreOwnView';
import styles from './EventMonitorBarContent.module.css';
import { EventMonitorBarEventsButton } from './EventMonitorBarEventsButton';
import { EventMonitorBarIconButton } from './EventMonitorBarIconButton';
import { useSettled } from './useSettled';

/** Milliseconds for which an event has to stay before a screen reader speaks of it: of a storm it tells the last one. */
const SETTLING_TIME = 1500;

/** Milliseconds after which it hears of the latest event all the same, while a storm goes on. */
const LONGEST_SILENCE = 10_000;

function describeEvent({ eventLink, sourceId }: KZWEB2.EventMonitorLinkEvent): string {
  const source = eventLink?.source ?? null;
  return getSourceString(source, getSourceNameForLink(source, sourceId));
}

function restoreAll(): void {
  restoreOwnView();
  restoreOwnSound();
}

/** The buttons of event monitoring, and whether events come at all. */
export function EventMonitorBarContent() {
  const { hasList, receivedEvents, hasGap, isPlaying, canRestore, isReceiving, shown } = useStores(() => {
    const events = [
      EventMonitoringStore.getShownEvent('picture'),
      EventMonitoringStore.getShownEvent('sound'),
    ];
    return {
      hasList: EventMonitoringStore.getActiveProfile()?.showEventsList ?? false,
      receivedEvents: EventMonitoringStore.getReceivedEvents(),
      hasGap: EventMonitoringStore.getState().gap !== undefined,
      isPlaying: EventMonitoringStore.isPlaying(),
      canRestore: EventMonitoringStore.hasLivePage(),
      isReceiving: EventMonitoringStore.isReceiving(),
      shown: uniq(events.flatMap((event) => (event ? describeEvent(event) : []))).join(', '),
    };
  });
  const spoken = useSettled(shown, SETTLING_TIME, LONGEST_SILENCE);
  useEffect(enterPart, []);
  return (
    <div className={styles.bar}>
      <EventMonitorBarEventsButton
        show={hasList}
        receivedEvents={receivedEvents}
        hasNote={hasGap}
        onTap={() => ApplicationActions.changePage(PageTypes.eventMonitoringEvents)}
      />
      <p className={classNames(styles.message, !isReceiving && styles.seen)} role="status">
        {isReceiving ? (
          <span className={textStyles.spoken}>{spoken}</span>
        ) : (
          KZ._('Events are not being received.')
        )}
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
