import * as KZWEB2 from '../../../api-v2';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import { reachesPhone } from '../aggregators/reachesPhone';
import EventMonitoringStore from '../EventMonitoringStore';
import { getLinkSideServer } from '../eventMonitoring/linkSides';
import ServerStore from '../ServerStore';

/** What can be had now about links: each from every web service that has the recorder in use on which it begins. */
export const listLinkOffers = (): readonly EventMonitorSubscription[] =>
  EventMonitoringStore.getProfiles().flatMap(({ events }) => events.flatMap(listOffers));

/** The notifications about a link from a web service with which they reach this phone, if there is one. */
export const findLinkOffer = (link: KZWEB2.EventMonitorLink): EventMonitorSubscription | undefined =>
  listOffers(link).find(({ service }) => reachesPhone(service));

const listOffers = (link: KZWEB2.EventMonitorLink): readonly EventMonitorSubscription[] =>
  EventMonitoringStore.getLinkSources(link.guid).flatMap((source) => {
    const server = getLinkSideServer(source);
    if (!server || !ServerStore.isEnabled(server)) return [];
    const own = Object.assign(new KZWEB2.EventMonitorLink(), link, { source, service: server.service });
    return new EventMonitorSubscription(own, own.guid);
  });
