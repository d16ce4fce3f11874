import { uniq } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { toSteadyTime } from '../../libs/steadyTimes';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getLinkSideSerial } from '../../stores/eventMonitoring/linkSides';
import { listNotified } from '../../stores/eventMonitoring/occurrences';
import type { Occurrence } from '../../types/Occurrence';
import type { LinkNotification, Notification } from './readNotification';

/**
 * Milliseconds by which an event may lie from its notification where several recorders have the link. One further away may be that of
 * another recorder, while the right one is still to come.
 */
const CLOSE = 5000;

type FoundLink = {
  link: KZWEB2.EventMonitorLink | undefined;
  /** The event itself, once it has come. */
  received: Occurrence | undefined;
  /** Whether no other recorder can be meant. */
  isCertain: boolean;
};

/** Events that the live page has shown, so that their notifications were left out. */
const settled = new WeakSet<KZWEB2.EventMonitorLinkEvent>();

/**
 * Notes that the notification of an event has come. Where several recorders have its link, the next one tells of another event, and may
 * be the only sign of that.
 */
export const settle = ({ event }: Occurrence): void => void settled.add(event);

/**
 * The link of which a notification tells. Recorders that were set up from one configuration have the same GUIDs: then the one is meant
 * that alone has raised such an event at that time.
 */
export function findLink(notification: LinkNotification): FoundLink {
  const { guid, recorder = '', sourceId, extraId, time, arrivedAt } = notification;
  const isUnique = !isCopied(guid);
  // One that was tapped on the phone may have come here before.
  const isPossible = ({ event }: Occurrence) => isUnique || !arrivedAt || !settled.has(event);
  const occurrences = EventMonitoringStore.getState().occurrences.filter(isPossible);
  const told = recorder
    ? EventMonitoringStore.getLink(guid, recorder)
    : new KZWEB2.EventMonitorLink(null, null, guid);
  const event = new KZWEB2.EventMonitorLinkEvent(told, sourceId, extraId);
  const list = (difference?: number) =>
    listNotified(occurrences, event, time, arrivedAt && toSteadyTime(arrivedAt), difference);
  const serialOf = (each: Occurrence | undefined) => getLinkSideSerial(each?.event.eventLink?.source);
  const [received] = list();
  return {
    link: EventMonitoringStore.getLink(guid, recorder || serialOf(received)),
    received,
    isCertain: recorder !== '' || isUnique || uniq(list(CLOSE).map(serialOf)).length === 1,
  };
}

/** One whose serial number is unknown may be any of the others. */
const isCopied = (guid: string): boolean =>
  uniq(EventMonitoringStore.getLinkSources(guid).map(getLinkSideSerial).filter(Boolean)).length > 1;

/** Has a notification keep which of several recorders is meant, once that is certain: the event may be forgotten before the user answers. */
export function withRecorder(notification: Notification): Notification {
  if (notification.kind !== 'link' || !isCopied(notification.guid)) return notification;
  const { link, isCertain } = findLink(notification);
  return isCertain ? { ...notification, recorder: getLinkSideSerial(link?.source) } : notification;
}
