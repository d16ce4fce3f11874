import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { toSteadyTime } from '../../libs/steadyTimes';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getLinkSideSerial } from '../../stores/eventMonitoring/linkSides';
import { findNotified } from '../../stores/eventMonitoring/occurrences';
import type { LinkNotification } from './readNotification';

/**
 * The link of which a notification tells. Recorders that were set up from one configuration have the same GUIDs: which of them is meant
 * is certain only once the event itself has come.
 */
export function findLink({ guid, sourceId, extraId, time, arrivedAt }: LinkNotification): {
  link: KZWEB2.EventMonitorLink | undefined;
  isCertain: boolean;
} {
  const link = EventMonitoringStore.getLink(guid);
  const isCopied = uniqBy(EventMonitoringStore.getLinkSources(guid), getLinkSideSerial).length > 1;
  if (!isCopied) return { link, isCertain: true };
  const { occurrences } = EventMonitoringStore.getState();
  const event = new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId);
  const received = findNotified(occurrences, event, time, arrivedAt && toSteadyTime(arrivedAt));
  return { link: received?.event.eventLink ?? link, isCertain: received !== undefined };
}
