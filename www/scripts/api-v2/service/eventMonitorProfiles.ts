import { type EventMonitorLink, EventMonitorProfile } from '../events';
import { type LinkReply, readLink } from '../events/readLink';
import { EventMonitorLinkSourceTypes, EventMonitorLinkTargetTypes } from '../head/eventTypes';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, listOf } from '../request/call';
import { getErrorText } from '../request/errorText';
import type { Parameters } from '../request/Request';
import type { Servers, Service } from '../Service';
import { sessionsOf } from '../server/find';

type ProfileReply = {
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
    listOf(profiles).map((profile) => updateProfile(new EventMonitorProfile(), profile, service)),
  ];
  const request = { path: urls.eventMonitoring, data: { s: sessionsOf(servers) } };
  call(service, request, callback, read, { explain: getErrorText });
}

export function createEventMonitorProfile(
  service: Service,
  callback: Callback<[EventMonitorProfile]>,
  profile: EventMonitorProfile,
): void {
  const [link] = profile.events;
  if (!link?.source && !link?.target) {
    callback(new ResponseStatus(false, 'No event link specified for profile.'));
    return;
  }
  const data = {
    name: profile.name,
    description: profile.description,
    type: profile.type,
    showEventsList: profile.showEventsList,
    showNewestEvent: profile.showNewest,
    ...linkFields(link),
  };
  const request = { path: urls.eventMonitoring, method: 'POST', data, repeatKeys: false } as const;
  const read = (reply: { profile: ProfileReply }): [EventMonitorProfile] => [
    updateProfile(profile, reply.profile, service),
  ];
  call(service, request, callback, read, { explain: getErrorText });
}

/** Brings a profile to what the web service says about it. */
function updateProfile(
  profile: EventMonitorProfile,
  { name, type, description, showEventsList, showNewestEvent, events }: ProfileReply,
  service: Service,
): EventMonitorProfile {
  const links = listOf(events).map((link) => readLink(link, service, profile));
  profile.service = service;
  profile.name = name ?? profile.name;
  profile.type = type ?? profile.type;
  profile.description = description ?? profile.description;
  profile.showEventsList = showEventsList ?? profile.showEventsList;
  profile.showNewest = showNewestEvent ?? profile.showNewest;
  profile.events = links;
  return profile;
}

/**
 * The first link of a new profile. Where one side is missing, or empty as in a link that was fetched, the other one
 * says which recorder is meant.
 */
function linkFields({ source, target, confirm, message, timeout, priority }: EventMonitorLink): Parameters {
  return {
    eventConfirm: confirm,
    eventMessage: message,
    eventTimeout: timeout,
    eventPriority: priority,
    ...(source && { eventSourceId: source.id, eventSourceAny: source.any }),
    eventSourceType: source?.type ?? EventMonitorLinkSourceTypes.None,
    eventSourceServer: source?.server || target?.server,
    ...(source?.extraId && { eventSourceExtra: source.extraId }),
    ...(target && { eventTargetValue: target.value, eventTargetFolders: target.folders }),
    eventTargetType: target?.type ?? EventMonitorLinkTargetTypes.None,
    eventTargetServer: target?.server || source?.server,
    ...(target?.extraId && { eventTargetExtra: target.extraId }),
  };
}
