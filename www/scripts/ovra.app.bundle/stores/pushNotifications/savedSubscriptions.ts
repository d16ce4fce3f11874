import AnalyticActions from '../../actions/AnalyticActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { isSettledList } from '../../actions/listings';
import ServiceActions from '../../actions/ServiceActions';
import { AnalyticSubscription } from '../../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import type { Subscription } from '../../libs/push/Subscription';
import { type PushNotificationType, PushNotificationTypes } from '../../types/PushNotificationTypes';
import { flagIn, memberOf, type StoredDocument, textIn } from '../../types/StoredDocument';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import { getCallState, isConfirmed } from '../aggregators/lists';
import { reachesPhone } from '../aggregators/reachesPhone';
import { getLinkSideKey } from '../eventMonitoring/linkSides';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';

/** What the user wants to be notified of, by its subscription key. */
export type Wanted = {
  key: string;
  type: PushNotificationType;
  /** That of its web service, which a link's own key doesn't tell. */
  serviceKey: string;
  /** That of the recorder whose events they are, or else of the web service. */
  ownerKey: string;
};

/** A subscription whose link or rule has yet to be fetched. */
export type SavedSubscription = Wanted & {
  /** Whether the user has ended it, or another web service notifies of it now, and this one may not have heard. */
  isEnding: boolean;
  /** Whether its web service has ended it, since that or the recorder was switched off, or isn't known. */
  isOff?: true;
};

export function readSubscription(entry: StoredDocument): SavedSubscription | readonly [] {
  const [key, type] = [textIn(entry, 'key'), memberOf(PushNotificationTypes, entry.type)];
  if (!key || !type) return [];
  // Earlier versions have stored no web service. The key of a rule begins with it.
  const serviceKey = textIn(entry, 'serviceKey') || (/^[^/]+(?=\/)/.exec(key)?.[0] ?? '');
  const isOff = !serviceKey || flagIn(entry, 'isOff');
  const [ownerKey, isEnding] = [textIn(entry, 'ownerKey') || serviceKey, flagIn(entry, 'isEnding')];
  return { key, type, serviceKey, ownerKey, isEnding, ...(isOff && { isOff }) };
}

export const toEntry = (subscription: Subscription): Wanted => ({
  key: subscription.id,
  type: subscription.type,
  serviceKey: getServiceKey(subscription.service),
  ownerKey: getOwnerKey(subscription),
});

/** That of the recorder whose events they are, or else of the web service. */
export function getOwnerKey(subscription: Subscription): string {
  if (subscription instanceof AnalyticSubscription) return getServerKey(subscription.server);
  const source = subscription instanceof EventMonitorSubscription && subscription.getLink().source;
  return (source && getLinkSideKey(source)) || getServiceKey(subscription.service);
}

/** Tells apart what several web services can notify of. */
export const getPlace = ({ key, serviceKey }: Pick<Wanted, 'key' | 'serviceKey'>): string =>
  `${serviceKey} ${key}`;

export const byPlace = <Kind extends Subscription>(
  subscriptions: readonly Kind[],
): Readonly<Record<string, Kind>> =>
  Object.fromEntries(subscriptions.map((subscription) => [getPlace(toEntry(subscription)), subscription]));

/**
 * Finds who notifies of what was saved. That is the web service that did so before, as long as it may have the recorder. After that, any
 * other one is asked that reaches this phone, and the subscription stays saved until it has agreed.
 *
 * @param offers what can be had now
 * @param isWanted whether somebody has been asked already
 */
export function takeUp(
  saved: readonly SavedSubscription[],
  offers: readonly Subscription[],
  isWanted: (key: string) => boolean,
) {
  const offered = byPlace(offers);
  const listOwn = (entries: readonly SavedSubscription[]) =>
    entries.flatMap((entry) => offered[getPlace(entry)] ?? []);
  const own = listOwn(saved.filter(({ isEnding }) => !isEnding));
  const ending = listOwn(saved.filter(({ isEnding }) => isEnding)).filter((each) => !own.includes(each));
  const left = saved.filter((entry) => !offered[getPlace(entry)]);
  const free = left.filter(isFree).map(({ key }) => key);
  const others = offers.filter(
    ({ id, service }) => free.includes(id) && !isWanted(id) && reachesPhone(service),
  );
  return { wanted: [...others, ...own], ending, left };
}

/** Whether its recorder has told for long enough what there is, and has no such link or rule. It comes back with that. */
export function isGone({ type, ownerKey }: SavedSubscription): boolean {
  const server = ServerStore.getServerByKey(ownerKey);
  const isRule = type === PushNotificationTypes.analyticRule;
  const call = isRule ? AnalyticActions.fetchAnalyticRules : EventMonitoringActions.fetchProfiles;
  return server !== undefined && isSettledList(server, call);
}

/**
 * Whether the user wants it, and its web service notifies of it no longer, has listed its recorders without that one, or is to do
 * without it, since the user has switched it off.
 */
function isFree({ isEnding, isOff, serviceKey, ownerKey }: SavedSubscription): boolean {
  if (isEnding || isOff || ServerStore.isSwitchedOff(ownerKey)) return !isEnding;
  const service = ServiceStore.getService(serviceKey);
  const hasListed = !service || isConfirmed(getCallState(service, ServiceActions.fetchServers));
  return hasListed && !ServerStore.getServerByKey(ownerKey);
}
