import * as KZWEB2 from '../../../api-v2';
import AnalyticActions, { type AnalyticRuleEvent } from '../../actions/AnalyticActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import AnalyticStore from '../../stores/AnalyticStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { lookForTarget } from '../../stores/aggregators/eventLinks';
import { getCallState, isConfirmed } from '../../stores/aggregators/lists';
import { isListedSince, lookUp } from '../../stores/aggregators/lookUp';
import CameraStore from '../../stores/CameraStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { MEMORY } from '../../stores/eventMonitoring/occurrences';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { genAnalyticRuleKey, getServiceKey } from '../../types/StoreUtils';
import { isToldBy } from '../../utils/eventMonitoring/EventChecks';
import { findLink } from './findLink';
import { cutText, type LinkNotification, type Notification, type RuleNotification } from './readNotification';

/** The event of which a notification tells, as far as the lists of the recorders have come. */
export type FoundEvent =
  /** Some recorder may yet have to tell that it was the one, or to list what the event shows. */
  | { kind: 'link'; event: KZWEB2.EventMonitorLinkEvent; awaits: 'recorder' | 'target' | 'nothing' }
  | { kind: 'rule'; event: AnalyticRuleEvent }
  /** Nothing tells apart the web services that can have sent it. */
  | { kind: 'several'; services: readonly KZWEB2.Service[] }
  /** Some list that may name it is still to come. Several web services can have sent it where any are given. */
  | { kind: 'awaited'; services: readonly KZWEB2.Service[] }
  /** The user has subscribed to nothing of the kind, or it has gone. */
  | { kind: 'unknown' };

/** What the user has said of a notification. */
export type Wish = {
  /** When they wanted to see it, by `steadyNow`. */
  since: number;
  /** Which web service has sent it. */
  service?: KZWEB2.Service | undefined;
};

const AWAITED: FoundEvent = { kind: 'awaited', services: [] };

export const findEvent = (notification: Notification, wish: Wish): FoundEvent =>
  notification.kind === 'link' ? findLinkEvent(notification, wish) : findRuleEvent(notification, wish);

function findLinkEvent(notification: LinkNotification, { since }: Wish): FoundEvent {
  const { guid, sourceId, extraId, time } = notification;
  const wanted = PushNotificationsStore.getWanted(PushNotificationTypes.eventMonitoring).find(
    ({ key }) => key === guid,
  );
  if (!wanted) return { kind: 'unknown' };
  const { link, isCertain } = findLink(notification);
  if (!link) {
    const services = ServiceStore.getEnabledServices().filter(
      (service) => !wanted.serviceKey || wanted.serviceKey === getServiceKey(service),
    );
    const servers = services.flatMap(ServerStore.getServersForService);
    const isMissing = isListedSince({ call: EventMonitoringActions.fetchProfiles, servers, since });
    return isMissing && !services.some(isComing) ? { kind: 'unknown' } : AWAITED;
  }
  const event = new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId);
  const isNews = Date.now() - time.getTime() < MEMORY;
  const copies = EventMonitoringStore.getActiveLinks().filter((each) => each.guid === guid);
  const isUnclear = !isCertain && isNews && !copies.every((copy) => isToldBy(copy, since));
  if (isUnclear) return { kind: 'link', event, awaits: 'recorder' };
  return {
    kind: 'link',
    event,
    awaits: lookForTarget(event, since).kind === 'awaited' ? 'target' : 'nothing',
  };
}

/** Whether a web service has yet to list its recorders. */
const isComing = (service: KZWEB2.Service) =>
  !isConfirmed(getCallState(service, ServiceActions.fetchServers));

/** What a web service has where the rule should be, of which it was to notify this device. */
type Candidate = { service: KZWEB2.Service } & (
  | { kind: 'named' | 'renamed'; rule: KZWEB2.AnalyticRule; server: KZWEB2.Server }
  | { kind: 'awaited' | 'gone' }
);

/**
 * Recorders have ids and rules of their own, and so two sites may well have the same. The names tell them apart, and where they
 * don't, the user knows: the rule of one may have another name since, or that of the other may be gone.
 */
function findRuleEvent(notification: RuleNotification, wish: Wish): FoundEvent {
  const { ruleId, serverId, sourceType, sourceId, metadata, time, arrivedAt } = notification;
  const wanted = PushNotificationsStore.getWanted(PushNotificationTypes.analyticRule);
  const candidates = ServiceStore.getEnabledServices()
    .filter((service) => wish.service === undefined || wish.service === service)
    .filter((service) => wanted.some(({ key }) => key === genAnalyticRuleKey(service, serverId, ruleId)))
    .map((service) => findCandidate(service, notification, wish.since));
  if (candidates.some(({ kind }) => kind === 'awaited')) {
    const services = candidates.filter(({ kind }) => kind !== 'gone').map(({ service }) => service);
    return { kind: 'awaited', services: services.length > 1 ? services : [] };
  }
  const named = candidates.filter(({ kind }) => kind === 'named');
  const possible = named.length > 0 ? named : candidates;
  const found = possible.find((candidate) => 'rule' in candidate);
  if (!found) return { kind: 'unknown' };
  if (possible.length > 1) return { kind: 'several', services: possible.map(({ service }) => service) };
  if (isSourceAwaited(found.server, notification, wish.since)) return AWAITED;
  return { kind: 'rule', event: { rule: found.rule, metadata, sourceType, sourceId, time, arrivedAt } };
}

/** A rule that has another name in a new list was renamed since the notification was sent. */
function findCandidate(
  service: KZWEB2.Service,
  { serverId, ruleId, name }: RuleNotification,
  since: number,
): Candidate {
  const server = ServerStore.getServersForService(service).find(({ id }) => id === serverId);
  if (!server) return { service, kind: isComing(service) ? 'awaited' : 'gone' };
  if (!ServerStore.isEnabled(server)) return { service, kind: 'gone' };
  const rule = AnalyticStore.getAnalyticRules().find((each) => each.server === server && each.id === ruleId);
  if (rule && cutText(rule.name) === name) return { service, kind: 'named', rule, server };
  const isListed = isListedSince({ call: AnalyticActions.fetchAnalyticRules, servers: [server], since });
  if (!isListed) return { service, kind: 'awaited' };
  return rule ? { service, kind: 'renamed', rule, server } : { service, kind: 'gone' };
}

function isSourceAwaited(
  server: KZWEB2.Server,
  { sourceType, sourceId }: RuleNotification,
  since: number,
): boolean {
  if (sourceId === undefined) return false;
  const isCamera = sourceType === KZWEB2.analyticRuleSourceType.camera;
  const source = isCamera
    ? CameraStore.getSourceCameraById(server, sourceId)
    : AudioDeviceStore.getAudioDevice(server, sourceId);
  const call = isCamera ? ServerActions.fetchCameras : ServerActions.fetchAudioDevices;
  return lookUp<unknown>(source, { call, servers: [server], since }).kind === 'awaited';
}
