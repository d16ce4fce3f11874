import * as KZWEB2 from '../../../api-v2';
import type { ReceivedEvent, ReceivedEvents } from '../../types/ReceivedEvent';

/*
 * Which event a profile shows. All of this is worked out at once, so that only what is left at the end gets to the
 * panels, however many events come together.
 */

type Profile = KZWEB2.EventMonitorProfile;
type Event = KZWEB2.EventMonitorLinkEvent;

type ShownEvent = {
  event: Event;
  /** When it ends by itself, in milliseconds since 1970. The list may not hold it. */
  endsAt?: number;
};

/** What a profile shows, or would show if it weren't paused. */
export type ActiveEvent =
  /** What the profile's default link names, if it has one. */
  | { kind: 'default' }
  /** Nothing until the next event: the user has taken the live page back. */
  | { kind: 'none' }
  /** The microphone of the same alarm is heard with its picture. */
  | ({ kind: 'event'; sound?: ShownEvent } & ShownEvent);

export type EventState = {
  /** The oldest first. */
  receivedEvents: readonly ReceivedEvent[];
  active: ActiveEvent;
};

/** More than anybody looks through. */
export const MAX_EVENTS = 1000;

const { None, View, Video, DigitalPreset, Tour, Audio, Sound } = KZWEB2.EventMonitorLinkTargetTypes;
const SHOWN_TARGETS: readonly number[] = [View, Video, DigitalPreset, Tour, Audio];

const targetTypeOf = ({ eventLink }: Event) => eventLink?.target?.type;

/** Whether an event is for the live page. Sounds and log entries never take the place of a picture. */
export const isForLivePage = (event: Event): boolean => SHOWN_TARGETS.includes(targetTypeOf(event) ?? -1);

/** Whether nothing is left to look into once it has come while its profile plays. */
const isDoneAtOnce = (event: Event) => [None, Sound].some((type) => type === targetTypeOf(event));

const priorityOf = ({ event }: ReceivedEvent) => event.eventLink?.priority ?? 0;

const endOf = ({ eventLink }: Event, now: number) =>
  eventLink && eventLink.timeout > 0 ? now + eventLink.timeout * 1000 : undefined;

/** Lets an event's time-out begin anew. */
export function withFullTime(records: readonly ReceivedEvent[], event: Event): readonly ReceivedEvent[] {
  const endsAt = endOf(event, Date.now());
  return records.map((record) => (record.event === event ? { ...record, endsAt } : record));
}

/** Takes new events in. The first of them that the live page can show is shown, whatever its priority. */
export function withEvents(
  { receivedEvents, active }: EventState,
  profile: Profile,
  { events, time }: ReceivedEvents,
  isPlaying: boolean,
): EventState {
  const now = Date.now();
  const records = events.map((event) => ({
    event,
    time,
    acknowledged: isPlaying && isDoneAtOnce(event),
    endsAt: endOf(event, now),
  }));
  const newest = events.find(isForLivePage);
  const next: ActiveEvent = newest ? { kind: 'event', event: newest, endsAt: endOf(newest, now) } : active;
  const held = profile.showEventsList ? [...receivedEvents, ...records] : receivedEvents;
  return handOver({ active: next, receivedEvents: limitEvents(held, next) }, profile, isPlaying);
}

/**
 * Takes away what is no longer to be held. Where that was active, the next event is, or else the default link. An event
 * that has come and gone during a pause changes nothing.
 *
 * @param shown what the live page shows
 */
export function withoutEvents(
  { receivedEvents, active }: EventState,
  profile: Profile | undefined,
  shown: ActiveEvent,
  isOver: (event: { event: Event; endsAt?: number }) => boolean,
  isPlaying: boolean,
): EventState {
  const kept = receivedEvents.filter((record) => !isOver(record));
  const held = kept.length === receivedEvents.length ? receivedEvents : kept;
  if (active.kind !== 'event' || !isOver(active)) return { receivedEvents: held, active };
  if (!profile) return { receivedEvents: held, active: { kind: 'default' } };
  const isLeft = shown.kind === 'event' && isHeld(held, profile, shown.event) && !isOver(shown);
  const next = findNext(held, profile) ?? (isLeft ? shown : { kind: 'default' });
  return handOver({ receivedEvents: held, active: next }, profile, isPlaying);
}

/**
 * Passes over an event whose target doesn't exist. What is shown stays, unless it has ended: then the next event comes, or
 * the default link.
 *
 * @param shown what the live page shows
 */
export function withoutTarget(
  { receivedEvents, active }: EventState,
  profile: Profile,
  shown: ActiveEvent,
  isPlaying: boolean,
): EventState {
  if (active.kind !== 'event') return { receivedEvents, active: { kind: 'none' } };
  if (active.sound) return { receivedEvents, active: { kind: 'event', ...active.sound } };
  const isLeft =
    shown.kind === 'default' ||
    (shown.kind === 'event' &&
      isHeld(receivedEvents, profile, shown.event) &&
      (shown.endsAt ?? Number.POSITIVE_INFINITY) > Date.now());
  const next = isLeft ? shown : findNext(receivedEvents, profile);
  return handOver({ receivedEvents, active: next ?? { kind: 'default' } }, profile, isPlaying);
}

/** Whether an event hasn't been taken away. Where the profile keeps no list, none is. */
const isHeld = (records: readonly ReceivedEvent[], { showEventsList }: Profile, event: Event) =>
  !showEventsList || records.some((record) => record.event === event);

export function withRead(receivedEvents: readonly ReceivedEvent[], isRead: (event: Event) => boolean) {
  const isNew = ({ event, acknowledged }: ReceivedEvent) => !acknowledged && isRead(event);
  if (!receivedEvents.some(isNew)) return receivedEvents;
  return receivedEvents.map((record) => (isNew(record) ? { ...record, acknowledged: true } : record));
}

/**
 * While a profile plays, what it shows counts as read, and gives way to a waiting event that beats it: again and again,
 * until none does. Each that has had its turn is read.
 */
export function handOver(state: EventState, profile: Profile, isPlaying: boolean): EventState {
  if (!isPlaying) return state;
  let { active, receivedEvents } = state;
  let next = active.kind === 'event' ? active : undefined;
  while (next) {
    const { event } = next;
    const read = withRead(receivedEvents, (other) => other === event);
    if (read === receivedEvents) break; // the user has chosen it, or the list doesn't hold it: nothing beats it
    receivedEvents = read;
    next = findNext(receivedEvents, profile);
    if (next) active = joinSound(active, next);
  }
  return { active, receivedEvents };
}

/** Picture and sound that have their turn at once don't take it from each other: whoever rings is to be seen and heard. */
function joinSound(before: ActiveEvent, next: ShownEvent): ActiveEvent {
  const isSound = ({ event }: ShownEvent) => targetTypeOf(event) === Audio;
  if (before.kind !== 'event' || (isSound(before) && isSound(next))) return { kind: 'event', ...next };
  if (isSound(next)) return { ...before, sound: next };
  return { kind: 'event', ...next, sound: isSound(before) ? before : before.sound };
}

/** The waiting event that is to be shown, measured by what was shown last of its kind. */
function findNext(records: readonly ReceivedEvent[], profile: Profile) {
  const shownLast = new Map<number | undefined, ReceivedEvent>();
  for (const record of records) if (record.acknowledged) shownLast.set(targetTypeOf(record.event), record);
  let next: ReceivedEvent | undefined;
  for (const record of records) {
    if (record.acknowledged || !isForLivePage(record.event)) continue;
    const current = next ?? shownLast.get(targetTypeOf(record.event));
    if (shouldEventBeActive(record, profile, current)) next = record;
  }
  return next && { kind: 'event' as const, event: next.event, endsAt: next.endsAt };
}

/** Whether an event takes the place of another one. */
function shouldEventBeActive(record: ReceivedEvent, profile: Profile, current?: ReceivedEvent): boolean {
  if (record.event.eventLink?.profile?.name !== profile.name) return false;
  if (!current || !profile.showEventsList) return true;
  const isAsImportant = priorityOf(record) === priorityOf(current);
  const isNewer = record.time.getTime() > current.time.getTime();
  return (profile.showNewest && isAsImportant && isNewer) || priorityOf(record) < priorityOf(current);
}

/** The oldest read ones go first, then the oldest of the lowest priority, but never what is shown. */
function limitEvents(records: readonly ReceivedEvent[], active: ActiveEvent): readonly ReceivedEvent[] {
  const surplus = records.length - MAX_EVENTS;
  if (surplus <= 0) return records;
  const isShown = ({ event }: ReceivedEvent) => active.kind === 'event' && event === active.event;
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
