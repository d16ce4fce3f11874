import { escapeRegExp } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';
import { OemContent } from '../../libs/OemContent';
import { dateTimeText } from '../../libs/UiUtils';
import { UxConstants } from '../../libs/UxConstants';
import { getSourceNameForLink, getSourceString } from '../../stores/aggregators/EventMonitorUtils';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import type { LinkNotification, Notification } from './readNotification';

/** The card of the one event that is on its way. */
const AWAITED = 'awaitedEvent';

const getHeader = ({ title }: Notification) => title || OemContent.productName;

/** Tells of an event, and lets the user open it. One that isn't news any more says when it was. */
export function offerEvent(notification: Notification, age: 'new' | 'old', onOpen: () => void): void {
  const isLink = notification.kind === 'link';
  const topic = isLink ? notification.guid : `${notification.serverId}/${notification.ruleId}`;
  const text = isLink ? describeLinkEvent(notification) : notification.text;
  ApplicationActions.setInAppNotification({
    id: [topic, notification.sourceId, isLink ? notification.extraId : notification.sourceType].join('/'),
    topic,
    header: getHeader(notification),
    content: age === 'new' ? text : [dateTimeText(notification.time), text].filter(Boolean).join('\n'),
    buttons: [
      { content: isLink ? KZ._('Apply') : KZ._('View'), closeOnTap: true, onTap: onOpen },
      { content: KZ._('Dismiss'), closeOnTap: true },
    ],
    timeout: UxConstants.timeout.slowest, // enough to read two lines and to decide
  });
}

/**
 * Says that an event is on its way, until the returned function is called. Most are there before anybody could read that.
 *
 * @param onDismiss is called when the user doesn't want it any more
 */
export function showAwaited(notification: Notification, onDismiss: () => void): () => void {
  let stopListening = () => {};
  const timer = window.setTimeout(() => {
    ApplicationActions.setInAppNotification({
      id: AWAITED,
      header: getHeader(notification),
      content: KZ._('Loading…'),
      buttons: [{ content: KZ._('Dismiss'), closeOnTap: true }],
      givesWay: true,
    });
    stopListening = appFlux.listenTo(
      ApplicationActions.deleteInAppNotification,
      (id) => id === AWAITED && onDismiss(),
    );
  }, UxConstants.interval.fast);
  return () => {
    clearTimeout(timer);
    stopListening();
    ApplicationActions.deleteInAppNotification.defer(AWAITED); // a dispatch may have led here
  };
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
