import { EventMonitorProfile } from '../events';
import { type LinkReply, readLink } from '../events/readLink';
import { urls } from '../head/urls';
import { type Callback, call, listOf } from '../request/call';
import { nameOf, recordsOf } from '../request/damagedReply';
import { getErrorText } from '../request/errorText';
import type { Servers, Service } from '../Service';
import { sessionsOf } from '../server/find';

export type ProfileReply = {
  name?: string;
  type?: number;
  description?: string;
  showEventsList?: boolean;
  showNewestEvent?: boolean;
  events?: LinkReply[];
};

export function getEventMonitorProfiles(
  service: Service,
  callback: Callback<[EventMonitorProfile[]]>,
  servers: Servers,
): void {
  const read = ({ profiles }: { profiles?: ProfileReply[] }): [EventMonitorProfile[]] => [
    recordsOf(listOf(profiles)).map((profile) => followReply(new EventMonitorProfile(), profile, service)),
  ];
  const request = { path: urls.eventMonitoring, data: { s: sessionsOf(servers) } };
  call(service, request, callback, read, { list: 'profiles', explain: getErrorText });
}

/** Brings a profile to what the web service says about it. */
export function followReply(
  profile: EventMonitorProfile,
  { name, type, description, showEventsList, showNewestEvent, events }: ProfileReply,
  service: Service,
): EventMonitorProfile {
  const links = recordsOf(events).map((link) => readLink(link, service, profile));
  profile.service = service;
  profile.name = nameOf(name ?? profile.name);
  profile.type = type ?? profile.type;
  profile.description = nameOf(description ?? profile.description);
  profile.showEventsList = showEventsList ?? profile.showEventsList;
  profile.showNewest = showNewestEvent ?? profile.showNewest;
  profile.events = links;
  return profile;
}
