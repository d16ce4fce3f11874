/*
 * Fetches the event monitor profiles of some recorders and turns each sent record into an
 * `EventMonitorProfile`. `profileRecord` says how a record is read, and `followReply` writes it
 * onto a profile. That step is separate and exported, so it works on a profile that a caller
 * already holds as well as on the blank ones made here.
 */
import { EventMonitorProfile } from '../events';
import { linkRecord, readLink } from '../events/readLink';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import {
  flagOf,
  listOf,
  numberOf,
  type Read,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Servers, Service } from '../Service';
import { sessionsOf } from '../server/find';

export const profileRecord = recordOf({
  name: textOf,
  type: numberOf,
  description: textOf,
  showEventsList: flagOf,
  showNewestEvent: flagOf,
  events: listOf(linkRecord),
});

export function getEventMonitorProfiles(
  service: Service,
  callback: Callback<[EventMonitorProfile[]]>,
  servers: Servers,
): void {
  const read = (reply: Sent): [EventMonitorProfile[]] => [
    readList(reply, 'profiles', profileRecord).map((profile) =>
      followReply(new EventMonitorProfile(), profile, service),
    ),
  ];
  const request = { path: urls.eventMonitoring, data: { s: sessionsOf(servers) } };
  ask(service, request, callback, read, { explain: getErrorText });
}

/** Brings a profile to what the web service says about it. */
export function followReply(
  profile: EventMonitorProfile,
  { name, type, description, showEventsList, showNewestEvent, events = [] }: Read<typeof profileRecord>,
  service: Service,
): EventMonitorProfile {
  // Each link is given the profile it belongs to, so the object passed in must be the one that
  // callers keep.
  const links = events.map((link) => readLink(link, service, profile));
  profile.service = service;
  // What the reply leaves out stays as it was. `??` lets a sent false or 0 through, which `||`
  // would drop.
  profile.name = name ?? profile.name;
  profile.type = type ?? profile.type;
  profile.description = description ?? profile.description;
  profile.showEventsList = showEventsList ?? profile.showEventsList;
  profile.showNewest = showNewestEvent ?? profile.showNewest;
  // Links are replaced, not merged: a reply without `events` leaves the profile with none.
  profile.events = links;
  return profile;
}
