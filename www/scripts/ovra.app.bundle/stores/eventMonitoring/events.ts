import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import type { EventPart, ReceivedEvent, ReceivedEvents } from '../../types/ReceivedEvent';
import { isSameLink } from './mergeProfiles';

/*
 * Which event a profile shows. All of this is worked out at once, so that only what is left at the end gets to the
 * panels, however many events come together.
 */

type Profile = KZWEB2.EventMonitorProfile;
type Event = KZWEB2.EventMonitorLinkEvent;

/** What a profile shows, or would show if it weren't paused. */
export type ActiveEvent =
  /** What the profile's default link names, if it has one. */
  | { kind: 'default' }
  /** Nothing until the next event: the user has taken the live page back. */
  | { kind: 'none' }
  | {
      kind: 'event';
      event: Event;
      /** When its turn began, by `steadyNow`. */
      since: number;
      /** When it ends by itself. The list may not hold it. */
      endsAt?: number;
    };

export type ActiveEvents = Readonly<Record<EventPart, ActiveEvent>>;

export type EventState = {
  /** The oldest first. */
  receivedEvents: readonly ReceivedEvent[];
  active: ActiveEvents;
};

/** More than anybody looks through. */
export const MAX_EVENTS = 1000;

const { None, View, Video, DigitalPreset, Tour, Audio, Sound } = KZWEB2.EventMonitorLinkTargetTypes;
const PICTURES: readonly (number | undefined)[] = [View, Video, DigitalPreset, Tour];

const targetTypeOf = ({ eventLink }: Event) => eventLink?.target?.type;

/** What an event takes of the live page. The sound of an alarm and a log entry take nothing. */
export function getEventPart(event: Event): EventPart | undefined {
  const type = targetTypeOf(event);
  if (type === Audio) return 'sound';
  return PICTURES.includes(type) ? 'picture' : undefined;
}

const forBothParts = (choose: (part: EventPart) => ActiveEvent): ActiveEvents => ({
  picture: choose('picture'),
  sound: choose('sound'),
});

export const allDefault: ActiveEvents = forBothParts(() => ({ kind: 'default' }));
export const noneActive: ActiveEvents = forBothParts(() => ({ kind: 'none' }));

/** Whether nothing is left to look into once it has come while its profile plays. */
const isDoneAtOnce = (event: Event) => [None, Sound].some((type) => type === targetTypeOf(event));

const priorityOf = ({ event }: ReceivedEvent) => event.eventLink?.priority ?? 0;

const endOf = ({ eventLink }: Event, now: number) =>
  eventLink && eventLink.timeout > 0 ? now + eventLink.timeout * 1000 : undefined;

/**
 * Has all events go by their links as the profile lists them now. Each event stays one record, wherever it is held, and the
 * very same one where its link has not changed.
 */
export function withListedLinks<State extends EventState & { shown: ActiveEvents }>(
  { receivedEvents, active, shown }: State,
  { events: links }: Profile,
): Pick<State, 'receivedEvents' | 'active' | 'shown'> {
  const listed = new Map(links.map((link) => [link.guid, link]));
  const renewed = new Map<Event, Event>();
  const renew = (event: Event): Event => {
    const { eventLink, sourceId, extraId } = event;
    const link = eventLink && listed.get(eventLink.guid);
    if (!link || isSameLink(link, eventLink)) return event;
    const latest = renewed.get(event) ?? new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId);
    renewed.set(event, latest);
    return latest;
  };
  const renewAll = (events: ActiveEvents) =>
    forBothParts((part) => {
      const now = events[part];
      return now.kind === 'event' ? { ...now, event: renew(now.event) } : now;
    });
  return {
    receivedEvents: receivedEvents.map((record) => ({ ...record, event: renew(record.event) })),
    active: renewAll(active),
    shown: renewAll(shown),
  };
}

/** Lets an event's time-out begin anew. */
export function withFullTime(records: readonly ReceivedEvent[], event: Event): readonly ReceivedEvent[] {
  const endsAt = endOf(event, steadyNow());
  return records.map((record) => (record.event === event ? { ...record, endsAt } : record));
}

/**
 * Takes new events in. The first picture among them takes the place of what is shown, whatever their priority, and so does the
 * first microphone, unless one that nobody has seen or heard yet beats it.
 */
export function withEvents(
  { receivedEvents, active }: EventState,
  profile: Profile,
  { events, time }: ReceivedEvents,
  isPlaying: boolean,
): EventState {
  const now = steadyNow();
  const records = events.map((event) => ({
    event,
    time,
    acknowledged: isPlaying && isDoneAtOnce(event),
    endsAt: endOf(event, now),
  }));
  const held = profile.showEventsList ? [...receivedEvents, ...records] : receivedEvents;
  const next = forBothParts((part) => {
    const newest = events.find((event) => getEventPart(event) === part);
    if (!newest) return active[part];
    const best = findNext(held, profile, part, newest);
    return best ?? { kind: 'event', event: newest, since: now, endsAt: endOf(newest, now) };
  });
  return { active: next, receivedEvents: limitEvents(held, next) };
}

type IsOver = (event: { event: Event; endsAt?: number }) => boolean;

/**
 * Takes away what is no longer to be held. Where that was active, the next event is, or else the default link. An event
 * that has come and gone during a pause changes nothing.
 *
 * @param shown what the user sees and hears
 */
export function withoutEvents(
  { receivedEvents, active }: EventState,
  profile: Profile | undefined,
  shown: ActiveEvents,
  isOver: IsOver,
): EventState {
  const kept = receivedEvents.filter((record) => !isOver(record));
  const held = kept.length === receivedEvents.length ? receivedEvents : kept;
  const left = forBothParts((part) => {
    const now = active[part];
    return now.kind === 'event' && isOver(now)
      ? findSuccessor(held, profile, part, shown[part], isOver)
      : now;
  });
  return { receivedEvents: held, active: left };
}

/**
 * Passes over the active event of a part, whose target doesn't exist. What is shown stays, unless it has ended: then the
 * next event comes, or the default link.
 *
 * @param shown what the user sees and hears
 */
export function withoutTarget(
  { receivedEvents, active }: EventState,
  part: EventPart,
  profile: Profile,
  shown: ActiveEvents,
): EventState {
  const now = active[part];
  if (now.kind !== 'event') return { receivedEvents, active: { ...active, [part]: { kind: 'none' } } };
  const read = withRead(receivedEvents, (event) => event === now.event); // or else it would be the next one
  const isOver: IsOver = ({ endsAt = Number.POSITIVE_INFINITY }) => endsAt <= steadyNow();
  return {
    receivedEvents: read,
    active: { ...active, [part]: findSuccessor(read, profile, part, shown[part], isOver) },
  };
}

/** What comes in place of an active event: what is shown if it is still on, unless a waiting event beats it. */
function findSuccessor(
  records: readonly ReceivedEvent[],
  profile: Profile | undefined,
  part: EventPart,
  before: ActiveEvent,
  isOver: IsOver,
): ActiveEvent {
  if (!profile) return { kind: 'default' };
  const isLeft = before.kind === 'event' && isHeld(records, profile, before.event) && !isOver(before);
  const next = findNext(records, profile, part, isLeft ? before.event : undefined);
  return next ?? (isLeft ? before : { kind: 'default' });
}

/** Whether an event hasn't been taken away. Where the profile keeps no list, none is. */
const isHeld = (records: readonly ReceivedEvent[], { showEventsList }: Profile, event: Event) =>
  !showEventsList || records.some((record) => record.event === event);

export function withRead(receivedEvents: readonly ReceivedEvent[], isRead: (event: Event) => boolean) {
  const isNew = ({ event, acknowledged }: ReceivedEvent) => !acknowledged && isRead(event);
  if (!receivedEvents.some(isNew)) return receivedEvents;
  return receivedEvents.map((record) => (isNew(record) ? { ...record, acknowledged: true } : record));
}

/** The waiting event that is to have a part next. If another one has that part, it has to beat it. */
function findNext(
  records: readonly ReceivedEvent[],
  profile: Profile,
  part: EventPart,
  current?: Event,
): ActiveEvent | undefined {
  const before = records.find(({ event }) => event === current);
  let next = before;
  for (const record of records) {
    if (record.acknowledged || getEventPart(record.event) !== part) continue;
    if (shouldEventBeActive(record, profile, next)) next = record;
  }
  if (!next || next === before) return undefined;
  return { kind: 'event', event: next.event, since: steadyNow(), endsAt: next.endsAt };
}

/** Whether an event takes the place of another one. */
function shouldEventBeActive(record: ReceivedEvent, profile: Profile, current?: ReceivedEvent): boolean {
  if (!current || !profile.showEventsList) return true;
  const isAsImportant = priorityOf(record) === priorityOf(current);
  const isNewer = record.time.getTime() > current.time.getTime();
  return (profile.showNewest && isAsImportant && isNewer) || priorityOf(record) < priorityOf(current);
}

/** The oldest read ones go first, then the oldest of the lowest priority, but never what is shown. */
function limitEvents(records: readonly ReceivedEvent[], active: ActiveEvents): readonly ReceivedEvent[] {
  const surplus = records.length - MAX_EVENTS;
  if (surplus <= 0) return records;
  const isShown = ({ event }: ReceivedEvent) =>
    Object.values(active).some((shown) => shown.kind === 'event' && shown.event === event);
  // Thousands may come at once: to sort them one by one would take too long.
  const byWorth = new Map<number, ReceivedEvent[]>();
  for (const record of records) {
    if (isShown(record)) continue;
    const worth = record.acknowledged ? Number.NEGATIVE_INFINITY : -priorityOf(record);
    const alike = byWorth.get(worth);
    if (alike) alike.push(record);
    else byWorth.set(worth, [record]);
  }
  const expendable = [...byWorth].sort(([one], [other]) => one - other).flatMap(([, alike]) => alike);
  const gone = new Set(expendable.slice(0, surplus));
  return records.filter((record) => !gone.has(record));
}
