import * as KZWEB2 from '../../../api-v2';
import AnalyticActions, { type AnalyticRuleEvent } from '../../actions/AnalyticActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { AnalyticSubscription } from '../../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import AnalyticStore from '../../stores/AnalyticStore';
import type { CallReference } from '../../stores/APIFetchStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { findTarget, isTargetAwaited } from '../../stores/aggregators/eventLinks';
import { isListPending } from '../../stores/aggregators/lists';
import CameraStore from '../../stores/CameraStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { getServerKey } from '../../types/StoreUtils';
import { cutText, type LinkNotification, type Notification, type RuleNotification } from './readNotification';

/** The event of which a notification tells, as far as the lists of the recorders have come. */
export type FoundEvent =
  | { kind: 'link'; event: KZWEB2.EventMonitorLinkEvent }
  | { kind: 'rule'; event: AnalyticRuleEvent }
  /** Some list that may name it is still to come. */
  | { kind: 'awaited' }
  /** All lists are there, and the user has subscribed to nothing of the kind. */
  | { kind: 'unknown' };

export const findEvent = (notification: Notification): FoundEvent =>
  notification.kind === 'link' ? findLinkEvent(notification) : findRuleEvent(notification);

function findLinkEvent({ guid, sourceId, extraId }: LinkNotification): FoundEvent {
  const isSubscribed = PushNotificationsStore.getActiveSubscriptions().some(
    (subscription) => subscription instanceof EventMonitorSubscription && subscription.getGuid() === guid,
  );
  const link = isSubscribed ? EventMonitoringStore.getLink(guid) : undefined;
  if (!link) return notYetOrNever(EventMonitoringActions.fetchProfiles);
  const event = new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId);
  const isAwaited = !findTarget(event) && isTargetAwaited(event);
  return isAwaited ? { kind: 'awaited' } : { kind: 'link', event };
}

function findRuleEvent(notification: RuleNotification): FoundEvent {
  const { name, ruleId, serverId, sourceType, sourceId, metadata, time } = notification;
  const subscribed = PushNotificationsStore.getActiveSubscriptions()
    .filter((subscription) => subscription instanceof AnalyticSubscription)
    .filter((subscription) => subscription.getServer().id === serverId && subscription.getRuleId() === ruleId)
    .map((subscription) => getServerKey(subscription.getServer()));
  const rule = AnalyticStore.getAnalyticRules().find(
    ({ id, name: ownName, server }) =>
      id === ruleId && cutText(ownName) === name && server && subscribed.includes(getServerKey(server)),
  );
  if (!rule?.server) {
    const owners = ServerStore.getEnabledServers().filter(({ id }) => id === serverId);
    return notYetOrNever(AnalyticActions.fetchAnalyticRules, owners);
  }
  if (isSourceAwaited(rule.server, notification)) return { kind: 'awaited' };
  return { kind: 'rule', event: { rule, metadata, sourceType, sourceId, time } };
}

function isSourceAwaited(server: KZWEB2.Server, { sourceType, sourceId }: RuleNotification): boolean {
  if (sourceId === undefined) return false;
  if (sourceType === KZWEB2.analyticRuleSourceType.camera) {
    return (
      !CameraStore.getSourceCameraById(server, sourceId) && isListPending(server, ServerActions.fetchCameras)
    );
  }
  return (
    !AudioDeviceStore.getAudioDevice(server, sourceId) &&
    isListPending(server, ServerActions.fetchAudioDevices)
  );
}

/** Whether one of the recorders that may list what is missing has yet to do so, or some recorder to be listed itself. */
function notYetOrNever(call: CallReference, servers = ServerStore.getEnabledServers()): FoundEvent {
  const isAwaited =
    ServiceStore.getEnabledServices().some((service) =>
      isListPending(service, ServiceActions.fetchServers),
    ) || servers.some((server) => isListPending(server, call));
  return { kind: isAwaited ? 'awaited' : 'unknown' };
}
