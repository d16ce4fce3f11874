import { escapeRegExp } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';
import { OemContent } from '../../libs/OemContent';
import { dateTimeText } from '../../libs/UiUtils';
import { UxConstants } from '../../libs/UxConstants';
import { getSourceNameForLink, getSourceString } from '../../stores/aggregators/EventMonitorUtils';
import type { InAppNotification } from '../../types/InAppNotification';
import { findLink, withRecorder } from './findLink';
import type { LinkNotification, Notification } from './readNotification';

/** The card of the one event that is on its way. */
const AWAITED = 'awaitedEvent';

const getHeader = ({ title }: Notification) => title || OemContent.productName;

/**
 * Tells of an event, and lets the user open it.
 *
 * @param isDated whether it says when that was, as it must where it isn't news any more
 * @param onOpen gets what the card has told, with the recorder that it has named
 */
export function createEventCard(
  notification: Notification,
  isDated: boolean,
  onOpen: (known: Notification) => void,
): InAppNotification {
  const known = withRecorder(notification);
  const isLink = known.kind === 'link';
  const text = isLink ? describeLinkEvent(known) : known.text;
  return {
    ...identify(known),
    header: getHeader(notification),
    content: isDated ? [dateTimeText(notification.time), text].filter(Boolean).join('\n') : text,
    buttons: [
      { content: isLink ? KZ._('Apply') : KZ._('View'), closeOnTap: true, onTap: () => onOpen(known) },
      { content: KZ._('Dismiss'), closeOnTap: true },
    ],
  };
}

/** What a card is about: a newer one about the very same takes its place. */
function identify(notification: Notification): { id: string; topic: string } {
  const { sourceId } = notification;
  if (notification.kind === 'link') {
    const { guid, recorder, extraId } = notification;
    return { id: [guid, recorder, sourceId, extraId].join('/'), topic: guid };
  }
  const { serverId, ruleId, name, sourceType, metadata } = notification;
  const topic = [serverId, ruleId, name].join('/'); // sites that were set up alike have the same ids
  // No list holds the events of rules: one whose card has gone to another person could be opened nowhere.
  const persons = metadata.filter(({ key }) => key === 'PersonKey').map(({ value }) => value);
  return { id: [topic, sourceId, sourceType, ...persons].join('/'), topic };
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
      givesWay: 'always',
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
function describeLinkEvent(notification: LinkNotification): string {
  const { sourceId, title, text } = notification;
  const { link, isCertain } = findLink(notification);
  const source = (isCertain && link?.source) || null;
  const name = getSourceNameForLink(source, sourceId);
  if (!name || isNamedIn(`${title}\n${text}`, name)) return text;
  return [getSourceString(source, name), text].filter(Boolean).join('\n');
}

/** As a whole, since "Camera 12" doesn't name "Camera 1". */
const isNamedIn = (text: string, name: string): boolean =>
  new RegExp(`(^|[^\\p{L}\\p{N}])${escapeRegExp(name)}(?![\\p{L}\\p{N}])`, 'iu').test(text);
