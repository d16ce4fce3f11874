import { EventMonitorLinkSourceTypes, EventMonitorLinkTargetTypes } from '../head/eventTypes';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { isRefusal, noteRefusal } from '../request/answers';
import { type Callback, call, confirmed, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import { getErrorText } from '../request/errorText';
import { encode, type Parameters } from '../request/Request';
import { needed, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Service } from '../Service';
import { followReply, profileRecord } from '../service/eventMonitorProfiles';
import { type EventMonitorLink, EventMonitorLinkEvent } from './EventMonitorLink';
import type { EventMonitorProfile } from './EventMonitorProfile';
import { linkRecord, readLink } from './readLink';

const explained = { explain: getErrorText };

const pathOf = (profile: EventMonitorProfile | null) =>
  `${urls.eventMonitoring}/${encode(profile?.name ?? '')}`;

/** A link that was fetched has both sides, and the one that it lacks is of no type. */
const sourceOf = ({ source }: EventMonitorLink) =>
  source && source.type !== EventMonitorLinkSourceTypes.None ? source : undefined;
const targetOf = ({ target }: EventMonitorLink) =>
  target && target.type !== EventMonitorLinkTargetTypes.None ? target : undefined;

/** The recorders on which some links begin or end, each once. */
const sessionsOfLinks = (links: readonly EventMonitorLink[]): string[] => [
  ...new Set(links.flatMap((link) => [sourceOf(link), targetOf(link)]).flatMap((side) => side?.server ?? [])),
];

export function createEventMonitorProfile(
  service: Service,
  callback: Callback<[profile: EventMonitorProfile]>,
  profile: EventMonitorProfile,
): void {
  const [link] = profile.events;
  if (!link?.source && !link?.target) {
    callback(new ResponseStatus(false, 'No event link specified for profile.'));
    return;
  }
  const { eventSourceExtra, eventTargetExtra, ...fields } = toNewLinkFields(link);
  const data = {
    ...toProfileFields(profile),
    ...fields,
    ...(eventSourceExtra && { eventSourceExtra }),
    ...(eventTargetExtra && { eventTargetExtra }),
  };
  const request = { path: urls.eventMonitoring, method: 'POST', data, repeatKeys: false } as const;
  const read = (reply: Sent): [EventMonitorProfile] => [
    followReply(profile, needed(profileRecord)(reply.profile, 'profile'), service),
  ];
  call(service, request, callback, read, explained);
}

const triggeredRecord = recordOf({ guid: needed(textOf), id: textOf, extraId: textOf });

export function checkEventLinks(
  profile: EventMonitorProfile,
  callback: Callback<[events: EventMonitorLinkEvent[], unknown: string[]]>,
  duration: number,
  timeout?: number,
): void {
  const { service, events } = profile;
  const data = { s: sessionsOfLinks(events), duration };
  const request = { path: pathOf(profile), data, timeout, endsInSilence: true };
  const read = (reply: Sent): [EventMonitorLinkEvent[], string[]] => {
    const links = new Map(events.toReversed().map((link) => [link.guid, link])); // the first of a GUID counts
    const triggered: EventMonitorLinkEvent[] = [];
    const unknown = new Set<string>();
    // Thousands may come in one reply, and to join thousands of small lists takes several times as long.
    for (const { guid, id, extraId } of readList(reply, 'triggeredEvents', triggeredRecord)) {
      const link = links.get(guid);
      if (link) triggered.push(new EventMonitorLinkEvent(link, id, extraId));
      else unknown.add(guid);
    }
    return [triggered, [...unknown]];
  };
  callOwner(
    service,
    request,
    (status, triggered = [], unknown = []) => {
      const { success, errorText } = status;
      const told = new ResponseStatus(success, success ? '' : errorText);
      callback(noteRefusal(told, isRefusal(status)), triggered, unknown);
    },
    read,
    { ...explained, refusalText: '', required: ['triggeredEvents'] },
  );
}

export function updateProfile(profile: EventMonitorProfile, callback: Callback): void {
  const { service, events } = profile;
  const data = { ...toProfileFields(profile), s: sessionsOfLinks(events) };
  const request = { path: urls.eventMonitoring, method: 'PUT', data } as const;
  callOwner(service, request, callback, readConfirmation, explained);
}

export function deleteProfile({ service, name, events }: EventMonitorProfile, callback: Callback): void {
  const data = { s: sessionsOfLinks(events), name };
  const request = { path: urls.eventMonitoring, method: 'DELETE', data } as const;
  callOwner(service, request, callback, readConfirmation, explained);
}

export function addLink(
  profile: EventMonitorProfile,
  callback: Callback<[link: EventMonitorLink]>,
  link: EventMonitorLink,
): void {
  const data = toNewLinkFields(link);
  const request = { path: pathOf(profile), method: 'POST', data, repeatKeys: false } as const;
  const read = confirmed((reply): [EventMonitorLink] => {
    const { guid, source, target, priority, confirm, timeout, message } = readLink(
      needed(linkRecord)(reply.event, 'event'),
      profile.service,
      profile,
    );
    return [Object.assign(link, { guid, source, target, priority, confirm, timeout, message })];
  });
  callOwner(profile.service, request, callback, read, explained);
}

export function removeLink(profile: EventMonitorProfile, callback: Callback, link: EventMonitorLink): void {
  const data = { s: sessionsOfLinks([link]), guid: link.guid };
  const request = { path: pathOf(profile), method: 'DELETE', data } as const;
  callOwner(profile.service, request, callback, readConfirmation, explained);
}

export function updateLink(link: EventMonitorLink, callback: Callback): void {
  const { service, profile, guid, priority, confirm, timeout, message } = link;
  const target = targetOf(link);
  const data = {
    guid,
    priority,
    confirm,
    timeout,
    message,
    ...toSourceFields(link),
    ...(target && { eventTargetId: target.value }),
    ...toTargetFields(link),
    ...(target && { eventTargetFolderName: target.folders }),
  };
  const request = { path: pathOf(profile), method: 'PUT', data } as const;
  callOwner(service, request, callback, readConfirmation, explained);
}

/** Subscribes a push client to a link, or unsubscribes it. */
export function changeLinkPush(
  { service, name }: EventMonitorProfile,
  method: 'POST' | 'DELETE',
  callback: Callback,
  clientId: string,
  { guid }: EventMonitorLink,
): void {
  const data = { id: clientId, profile: name, guid };
  const request = { path: urls.eventMonitoringPush, method, data } as const;
  callOwner(service, request, callback, readConfirmation, explained);
}

const toProfileFields = ({
  name,
  description,
  type,
  showEventsList,
  showNewest,
}: EventMonitorProfile): Parameters => ({
  name,
  description,
  type,
  showEventsList,
  showNewestEvent: showNewest,
});

function toNewLinkFields(link: EventMonitorLink): Parameters {
  const { confirm, message, timeout, priority } = link;
  const target = targetOf(link);
  return {
    eventConfirm: confirm,
    eventMessage: message,
    eventTimeout: timeout,
    eventPriority: priority,
    ...toSourceFields(link),
    ...(target && { eventTargetValue: target.value }),
    ...toTargetFields(link),
    ...(target && { eventTargetFolders: target.folders }),
  };
}

/** Where one side is missing, the other one says which recorder is meant. */
function toSourceFields(link: EventMonitorLink): Parameters {
  const source = sourceOf(link);
  if (!source) {
    return { eventSourceServer: link.target?.server, eventSourceType: EventMonitorLinkSourceTypes.None };
  }
  const { id, server, type, extraId, any } = source;
  return {
    eventSourceId: id,
    eventSourceServer: server,
    eventSourceType: type,
    eventSourceExtra: extraId,
    eventSourceAny: any,
  };
}

function toTargetFields(link: EventMonitorLink): Parameters {
  const target = targetOf(link);
  if (!target) {
    return { eventTargetServer: link.source?.server, eventTargetType: EventMonitorLinkTargetTypes.None };
  }
  const { server, type, extraId } = target;
  return { eventTargetServer: server, eventTargetType: type, eventTargetExtra: extraId };
}
