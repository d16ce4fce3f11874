import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import type { PushedNotification } from '../../host/phoneShell';
import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { isBrought } from '../../utils/eventMonitoring/EventChecks';
import { openNotification } from './openNotification';
import { type Notification, readNotification } from './readNotification';

// What a notification holds is no business of the log.
const logger = Logger.getLogger('PushNotifyMonitor');

/** Time enough to read two lines and to decide. */
const NOTIFICATION_TIMEOUT_DURATION = UxConstants.timeout.slowest;

/** Milliseconds after which a check should have brought what a notification tells of: several have been sent by then. */
const CHECK_PATIENCE = 4000;

/** Opens what the user has tapped on their phone. Whoever is at work in the application is asked first. */
export function receiveNotification(pushed: PushedNotification): void {
  const notification = readNotification(pushed);
  if (!notification) {
    logger.debug('Unknown notification type');
  } else if (!notification.isInFront) {
    logger.debug('Received pending notification');
    openNotification(notification);
  } else if (findLiveEvent(notification)) {
    announceIfMissed(notification);
  } else {
    announce(notification);
  }
}

/** The event as the live page shows it by itself once a check has brought it, if the link's profile plays there. */
function findLiveEvent(notification: Notification): KZWEB2.EventMonitorLinkEvent | undefined {
  const isLive = ApplicationStore.getCurrentPageInfo().pageId === PageTypes.live;
  if (notification.kind !== 'link' || !isLive || !EventMonitoringStore.isPlaying()) return undefined;
  const { guid, sourceId, extraId } = notification;
  const link = EventMonitoringStore.getActiveProfile()?.events.find((each) => each.guid === guid);
  return link && new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId);
}

/** The checks may fail, or the user may leave the live page before they bring the event. */
function announceIfMissed(notification: Notification): void {
  const arrivedAt = steadyNow();
  window.setTimeout(() => {
    const event = findLiveEvent(notification);
    if (event && isBrought(event, arrivedAt)) logger.debug('Received a currently active profile');
    else announce(notification);
  }, CHECK_PATIENCE);
}

function announce(notification: Notification): void {
  const isLink = notification.kind === 'link';
  ApplicationActions.setInAppNotification({
    id: isLink ? notification.guid : `${notification.serverId}/${notification.ruleId}`,
    header: notification.title || OemContent.productName,
    content: notification.text,
    buttons: [
      {
        content: isLink ? KZ._('Apply') : KZ._('View'),
        closeOnTap: true,
        onTap: () => openNotification(notification),
      },
      { content: KZ._('Dismiss'), closeOnTap: true },
    ],
    timeout: NOTIFICATION_TIMEOUT_DURATION,
  });
}
