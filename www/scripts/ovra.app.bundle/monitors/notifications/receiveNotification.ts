import ApplicationActions from '../../actions/ApplicationActions';
import type { PushedNotification } from '../../host/phoneShell';
import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { openNotification } from './openNotification';
import { type Notification, readNotification } from './readNotification';

// What a notification holds is no business of the log.
const logger = Logger.getLogger('PushNotifyMonitor');

/** Time enough to read two lines and to decide. */
const NOTIFICATION_TIMEOUT_DURATION = UxConstants.timeout.slowest;

/** Opens what the user has tapped on their phone. Whoever is at work in the application is asked first. */
export function receiveNotification(pushed: PushedNotification): void {
  const notification = readNotification(pushed);
  if (!notification) {
    logger.debug('Unknown notification type');
  } else if (!notification.isInFront) {
    logger.debug('Received pending notification');
    openNotification(notification);
  } else if (isShownAnyway(notification)) {
    logger.debug('Received a currently active profile');
  } else {
    announce(notification);
  }
}

/** Whether the live page shows this event by itself, since the link's profile plays there. */
const isShownAnyway = (notification: Notification): boolean =>
  notification.kind === 'link' &&
  ApplicationStore.getCurrentPageInfo().pageId === PageTypes.live &&
  EventMonitoringStore.isPlaying() &&
  (EventMonitoringStore.getActiveProfile()?.events.some(({ guid }) => guid === notification.guid) ?? false);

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
