import { steadyNow } from '@brinmoor/chain';
import { escapeRegExp } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import type { PushedNotification } from '../../host/phoneShell';
import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';
import { UxConstants } from '../../libs/UxConstants';
import { getSourceNameForLink, getSourceString } from '../../stores/aggregators/EventMonitorUtils';
import { isLiveWatched } from '../../stores/aggregators/isLiveWatched';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getEventPart } from '../../stores/eventMonitoring/events';
import { isToldBy } from '../../utils/eventMonitoring/EventChecks';
import { openNotification } from './openNotification';
import { type LinkNotification, type Notification, readNotification } from './readNotification';

// What a notification holds is no business of the log.
const logger = Logger.getLogger('PushNotifyMonitor');

/** Time enough to read two lines and to decide. */
const NOTIFICATION_TIMEOUT_DURATION = UxConstants.timeout.slowest;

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
  } else {
    const event = findLiveEvent(notification);
    if (event) announceIfMissed(notification, event);
    else announce(notification);
  }
}

/** The event that the live page should show by itself once a check has brought it, since the link's profile plays there. */
function findLiveEvent(notification: Notification): KZWEB2.EventMonitorLinkEvent | undefined {
  if (notification.kind !== 'link' || !isLiveWatched() || !EventMonitoringStore.isPlaying()) return undefined;
  const { guid, sourceId, extraId } = notification;
  const link = EventMonitoringStore.getActiveProfile()?.events.find((each) => each.guid === guid);
  const event = link && new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId);
  return event && getEventPart(event) ? event : undefined;
}

/** The checks may fail, another event may be more important, or the user may leave the live page too soon. */
function announceIfMissed(notification: Notification, event: KZWEB2.EventMonitorLinkEvent): void {
  const arrivedAt = steadyNow();
  window.setTimeout(() => {
    const isSeen =
      isToldBy(event, arrivedAt) && EventMonitoringStore.isSeen(event, notification.time, arrivedAt);
    if (isSeen) logger.debug('The live page has shown the event of a notification');
    else announce(notification);
  }, PATIENCE);
}

function announce(notification: Notification): void {
  const isLink = notification.kind === 'link';
  const topic = isLink ? notification.guid : `${notification.serverId}/${notification.ruleId}`;
  ApplicationActions.setInAppNotification({
    id: [topic, notification.sourceId, isLink ? notification.extraId : notification.sourceType].join('/'),
    topic,
    header: notification.title || OemContent.productName,
    content: isLink ? describeLinkEvent(notification) : notification.text,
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

/** Any item of its kind may trigger a link, and the text is that of the link. So it rarely says which one it was. */
function describeLinkEvent({ guid, sourceId, title, text }: LinkNotification): string {
  const source = EventMonitoringStore.getLink(guid)?.source ?? null;
  const name = getSourceNameForLink(source, sourceId);
  if (!name || isNamedIn(`${title}\n${text}`, name)) return text;
  return [getSourceString(source, name), text].filter(Boolean).join('\n');
}

/** As a whole, since "Camera 12" doesn't name "Camera 1". */
const isNamedIn = (text: string, name: string): boolean =>
  new RegExp(`(^|[^\\p{L}\\p{N}])${escapeRegExp(name)}(?![\\p{L}\\p{N}])`, 'iu').test(text);
