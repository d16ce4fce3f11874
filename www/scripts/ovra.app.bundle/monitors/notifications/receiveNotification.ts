import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import type { PushedNotification } from '../../host/phoneShell';
import { Logger } from '../../libs/Logger';
import { UxConstants } from '../../libs/UxConstants';
import { isLiveWatched } from '../../stores/aggregators/isLiveWatched';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getEventPart } from '../../stores/eventMonitoring/events';
import { wasShown } from '../../stores/eventMonitoring/occurrences';
import type { InAppNotification } from '../../types/InAppNotification';
import { isToldBy } from '../../utils/eventMonitoring/EventChecks';
import { findLink, settle, withRecorder } from './findLink';
import { createEventCard } from './notificationCards';
import { offerOnReturn } from './offerOnReturn';
import { isLongAgo, openNotification } from './openNotification';
import { type LinkNotification, type Notification, readNotification } from './readNotification';

// What a notification holds is no business of the log.
const logger = Logger.getLogger('PushNotifyMonitor');

/** Milliseconds after which the live page should show what a notification tells of: several checks have been sent by then. */
const PATIENCE = 4000;

/** Opens what the user has tapped on their phone. Whoever is at work in the application is asked first. */
export function receiveNotification(pushed: PushedNotification): void {
  const notification = readNotification(pushed);
  if (!notification) {
    logger.debug('Unknown notification type');
  } else if (!notification.arrivedAt) {
    logger.debug('Received pending notification');
    openNotification(notification);
  } else if (notification.kind === 'link' && belongsToLive(notification)) {
    announceIfMissed(notification);
  } else {
    announce(notification);
  }
}

/** Whether the live page should show an event by itself once a check has brought it, since the link's profile plays there. */
function belongsToLive({ guid }: LinkNotification): boolean {
  if (!isLiveWatched() || !EventMonitoringStore.isPlaying()) return false;
  const link = EventMonitoringStore.getActiveProfile()?.events.find((each) => each.guid === guid);
  return link !== undefined && getEventPart(new KZWEB2.EventMonitorLinkEvent(link)) !== undefined;
}

/** The checks may fail, another event may be more important, or the user may leave the live page too soon. */
function announceIfMissed(notification: LinkNotification): void {
  const arrivedAt = steadyNow();
  window.setTimeout(() => {
    const { link, received, isCertain } = findLink(notification);
    const isTold = link !== undefined && isCertain && isToldBy(link, arrivedAt);
    if (!isTold || !received || !wasShown(received)) return announce(notification);
    settle(received);
    logger.debug('The live page has shown the event of a notification');
  }, PATIENCE);
}

/** A phone that was switched off gets late what has happened meanwhile. */
function announce(notification: Notification): void {
  const known = withRecorder(notification); // while its event is remembered
  const draw = (isDated: boolean): InAppNotification => ({
    ...createEventCard(known, isDated, (told) => openNotification(told, { isDated })),
    timeout: UxConstants.timeout.slowest, // enough to read two lines and to decide
  });
  ApplicationActions.vibrate(); // as the phone does for what it shows itself
  ApplicationActions.setInAppNotification({
    ...draw(isLongAgo(known)),
    onTimeout: () => offerOnReturn(draw(true)),
  });
}
