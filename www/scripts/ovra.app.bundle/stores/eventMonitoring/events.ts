import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import { toSteadyTime } from '../../libs/steadyTimes';
import type { EventPart, HeldEvents, Occurrence } from '../../types/Occurrence';
import { getLinkIdentity, indexLinks } from './copiedLinks';
import { getLinkSideSerial } from './linkSides';
import { isSameLink } from './mergeProfiles';
import {
  getEndTime,
  isKept,
  isMissed,
  isOver,
  isUnread,
  MEMORY,
  toKept,
  withEnded,
  withHeldEnds,
  withShown,
} from './occurrences';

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
      /** Whether the user has asked for it. Until it ends, it gives way to nothing that may have happened before that. */
      isChosen?: true;
    };

export type ActiveEvents = Readonly<Record<EventPart, ActiveEvent>>;

export type EventState = {
  /** The oldest first, also those that are over and may be told of once more. */
  occurrences: readonly Occurrence[];
  active: ActiveEvents;
  /** Whether there were more unread events than the list holds. */
  isListCut: boolean;
};

/** More than anybody looks through. */
export const MAX_EVENTS = 1000;

/** How many events stay that nobody has seen in their time. After a night of motion, more would hide those that matter. */
export const MAX_MISSED = 50;

const { View, Video, DigitalPreset, Tour, Audio } = KZWEB2.EventMonitorLinkTargetTypes;
const PICTURES: readonly (number | undefined)[] = [View, Video, DigitalPreset, Tour];

/** What an event takes of the live page. The sound of an alarm and a log entry take nothing. */
export function getEventPart({ eventLink }: Event): EventPart | undefined {
  const type = eventLink?.target?.type;
  if (type === Audio) return 'sound';
  return PICTURES.includes(type) ? 'picture' : undefined;
}

const forBothParts = (choose: (part: EventPart) => ActiveEvent): ActiveEvents => ({
  picture: choose('picture'),
  sound: choose('sound'),
});

export const allDefault: ActiveEvents = forBothParts(() => ({ kind: 'default' }));
export const noneActive: ActiveEvents = forBothParts(() => ({ kind: 'none' }));

const isThis = (active: ActiveEvent, event: Event) => active.kind === 'event' && active.event === event;

const isAmong = ({ picture, sound }: ActiveEvents, event: Event) =>
  isThis(picture, event) || isThis(sound, event);

/** Whether an event may have happened before the user chose what a part of the live page has, and so waits for the end of that. */
const isEarlier = (active: ActiveEvent, { from }: Occurrence) =>
  active.kind === 'event' && active.isChosen === true && toSteadyTime(from) < active.since;

const priorityOf = ({ event }: Occurrence) => event.eventLink?.priority ?? 0;

/**
 * Has all events go by their links as they are listed now. Each event stays one record, wherever it is held, and the
 * very same one where its link has not changed.
 */
export function withListedLinks<State extends EventState & { shown: ActiveEvents }>(
  { occurrences, active, shown }: State,
  links: readonly KZWEB2.EventMonitorLink[],
): Pick<State, 'occurrences' | 'active' | 'shown'> {
  const findLink = indexLinks(links);
  const renewed = new Map<Event, Event>();
  const renew = (event: Event): Event => {
    const { eventLink, sourceId, extraId } = event;
    const link = eventLink && findLink(eventLink.guid, getLinkSideSerial(eventLink.source));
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
    occurrences: occurrences.map((each) => ({ ...each, event: renew(each.event) })),
    active: renewAll(active),
    shown: renewAll(shown),
  };
}

/**
 * Takes new events in. The first picture among them takes the place of what is shown, whatever their priority, and so does the
 * first microphone, unless one that nobody has seen or heard yet beats it. What the user has chosen only makes way for what has
 * happened since.
 */
export function withEvents(
  { occurrences, active, isListCut }: EventState,
  profile: Profile,
  added: readonly Occurrence[],
): EventState {
  const now = steadyNow();
  const held = [...occurrences, ...added];
  const next = forBothParts((part) => {
    const current = active[part];
    const newest = added.find((each) => getEventPart(each.event) === part && !isEarlier(current, each));
    if (!newest) return current;
    const { event } = findNext(listWaiting(held), profile, part, current, newest) ?? newest;
    return isThis(current, event) ? current : { kind: 'event', event, since: now };
  });
  return limitEvents({ occurrences: held, active: next, isListCut });
}

/**
 * Notes which events are before the user. Where a profile lists none, nobody could find the others that have come with one of them:
 * they are shown one after the other, each once that before has been seen.
 */
export function withShownEvents(
  { occurrences: before, active, isListCut }: EventState,
  shown: readonly Event[],
): EventState {
  const now = steadyNow();
  const occurrences = withShown(before, shown);
  const isSeenNow = (event: Event) => {
    const index = occurrences.findIndex((each) => each.event === event);
    return before[index]?.progress.kind === 'shown' && occurrences[index]?.progress.kind === 'seen';
  };
  const next = forBothParts((part) => {
    const current = active[part];
    if (current.kind !== 'event' || current.isChosen || !isSeenNow(current.event)) return current;
    const waiting = listWaiting(occurrences).find(
      ({ event, isListed, happenedBy }) =>
        !isListed && getEventPart(event) === part && happenedBy >= now - MEMORY,
    );
    return waiting ? { kind: 'event', event: waiting.event, since: now } : current;
  });
  return { occurrences, active: next, isListCut };
}

/**
 * Ends some events. Where one of them was active, the next event is, or else the default link. One that has come and gone during a
 * pause changes nothing. Whoever has come to the end of the list need not read any more that some were missing there.
 *
 * @param shown what the user sees and hears
 */
export function withoutEvents(
  { occurrences, active, isListCut }: EventState,
  profile: Profile | undefined,
  shown: ActiveEvents,
  hasEnded: (occurrence: Occurrence) => boolean,
  now = steadyNow(),
): EventState {
  const isInUse = (event: Event) => isAmong(active, event) || isAmong(shown, event);
  const held = withEnded(occurrences, hasEnded, isInUse, now);
  const left = forBothParts((part) => {
    const before = active[part];
    return before.kind === 'event' && !findHeld(held, before.event)
      ? findSuccessor(held, profile, part, shown[part], now)
      : before;
  });
  const isListUsed = held.some((each) => each.isListed && !isOver(each));
  return { occurrences: held, active: left, isListCut: isListCut && isListUsed };
}

/** Whether an event was to show something. It may be that a recorder has yet to tell what. */
export const isToBeSeen = ({ event, isPassedOver }: Occurrence): boolean =>
  getEventPart(event) !== undefined || isPassedOver === true;

/**
 * Ends the events whose time is up. That ends what they show, not the alarm: one of which nobody has seen anything, or for which the
 * user has asked, stays in the list. There it waits for them, as do the unread events of an earlier run.
 */
export function withoutOldEvents(
  state: EventState,
  profile: Profile | undefined,
  shown: ActiveEvents,
): EventState {
  const now = steadyNow();
  const isOld = (each: Occurrence) => getEndTime(each) <= now;
  const isLeft = (each: Occurrence) =>
    each.isListed && isToBeSeen(each) && (each.progress.kind === 'waiting' || each.isOpened);
  const held = state.occurrences.map((each) => (isOld(each) && isLeft(each) ? toKept(each, now) : each));
  return limitEvents(withoutEvents({ ...state, occurrences: held }, profile, shown, isOld, now));
}

/**
 * Whoever rings during a conversation is heard only after it, what happens behind a view that others have sent is seen only once
 * that has made way, and what may have happened before the user chose an event only once that has ended. Their time begins with their
 * turn, or when the user takes the live page back.
 */
export function withHeldEvents(
  { occurrences, active, shown }: EventState & { shown: ActiveEvents },
  held: HeldEvents,
): readonly Occurrence[] {
  const waiting = new Set(listWaiting(occurrences));
  const isHeld = (each: Occurrence) => {
    const part = getEventPart(each.event);
    if (!part || held === 'none') return false;
    if (held === 'all') return waiting.has(each);
    const isNext = (waiting.has(each) || isAmong(active, each.event)) && !isAmong(shown, each.event);
    const isLeft = each.endsAt === Number.POSITIVE_INFINITY && active[part].kind === 'event';
    return isNext && (isLeft || isEarlier(active[part], each) || (held === 'sounds' && part === 'sound'));
  };
  return withHeldEnds(occurrences, isHeld);
}

/**
 * Passes over the active event of a part, and whatever is like it, since there is nothing to show of it for now. What is shown
 * stays, unless it has ended: then the next event comes, or the default link.
 *
 * @param shown what the user sees and hears
 */
export function withoutTarget(
  state: EventState,
  part: EventPart,
  profile: Profile | undefined,
  shown: ActiveEvents,
): EventState {
  const { occurrences, active } = state;
  const now = active[part];
  if (now.kind !== 'event') return state;
  const isAlike = ({ event: { eventLink, sourceId } }: Occurrence) =>
    getLinkIdentity(eventLink) === getLinkIdentity(now.event.eventLink) && sourceId === now.event.sourceId;
  const left = occurrences.map(
    (each): Occurrence => (isAlike(each) ? { ...each, isPassedOver: true } : each),
  );
  return {
    ...state,
    occurrences: left,
    active: { ...active, [part]: findSuccessor(left, profile, part, shown[part]) },
  };
}

/** Gives those events their turn that had nothing to show, since some recorder has listed it by now. */
export function withTargets(
  { occurrences, active, isListCut }: EventState,
  profile: Profile | undefined,
  events: readonly Event[],
): EventState {
  const found = new Set(events);
  const held = occurrences.map((occurrence): Occurrence => {
    const { isPassedOver: _, ...each } = occurrence;
    return found.has(each.event) ? each : occurrence;
  });
  const returned = held.filter((each) => found.has(each.event) && !isOver(each) && !isKept(each));
  const next = forBothParts((part) => {
    const now = active[part];
    const current = now.kind === 'event' ? findHeld(held, now.event) : undefined;
    return findNext(returned, profile, part, now, current) ?? now;
  });
  return { occurrences: held, active: next, isListCut };
}

/**
 * What comes in place of an active event: what is shown if it is still on, unless a waiting event beats it.
 *
 * @param now when that has ended: what follows it begins at the very same time, and so isn't taken for one that has come since
 */
function findSuccessor(
  occurrences: readonly Occurrence[],
  profile: Profile | undefined,
  part: EventPart,
  shown: ActiveEvent,
  now = steadyNow(),
): ActiveEvent {
  const held = shown.kind === 'event' ? findHeld(occurrences, shown.event) : undefined;
  const left = held?.isPassedOver ? undefined : held;
  const before: ActiveEvent = left ? shown : { kind: 'default' };
  return findNext(listWaiting(occurrences), profile, part, before, left, now) ?? before;
}

const findHeld = (occurrences: readonly Occurrence[], event: Event) =>
  occurrences.find((each) => each.event === event && !isOver(each) && !isKept(each));

/** The events of this run that nobody has seen yet, and of which something can be shown. */
export const listWaiting = (occurrences: readonly Occurrence[]): readonly Occurrence[] =>
  occurrences.filter((each) => isUnread(each) && !isKept(each) && !each.isPassedOver);

/**
 * Of some events, the one that is to have a part next, if any.
 *
 * @param before what has that part: if the user has chosen it, what may have happened earlier waits
 * @param rival has to be beaten
 */
function findNext(
  candidates: readonly Occurrence[],
  profile: Profile | undefined,
  part: EventPart,
  before: ActiveEvent,
  rival?: Occurrence,
  now = steadyNow(),
): Extract<ActiveEvent, { kind: 'event' }> | undefined {
  let next = rival;
  for (const each of candidates) {
    const mayFollow =
      getEventPart(each.event) === part && (isThis(before, each.event) || !isEarlier(before, each));
    if (mayFollow && shouldEventBeActive(each, profile, next)) next = each;
  }
  return next && next !== rival ? { kind: 'event', event: next.event, since: now } : undefined;
}

/**
 * Whether an event takes the place of another one. Where the profile has no list of them, the newest always does. While its recorders
 * are logged out, nobody knows the profile, and the most important event does.
 */
function shouldEventBeActive(event: Occurrence, profile?: Profile, current?: Occurrence): boolean {
  if (!current) return true;
  const isNewer = event.happenedBy > current.happenedBy;
  if (profile?.showEventsList === false) return isNewer;
  const isAsImportant = priorityOf(event) === priorityOf(current);
  return (profile?.showNewest && isAsImportant && isNewer) || priorityOf(event) < priorityOf(current);
}

/** Ends the events that are too many for anybody to look through. */
export function limitEvents(state: EventState): EventState {
  const { occurrences, active, isListCut } = state;
  const present = occurrences.filter((each) => !isOver(each));
  const missed = new Set(findExpendable(present.filter(isMissed), MAX_MISSED, active));
  const left = missed.size > 0 ? present.filter((each) => !missed.has(each)) : present;
  const gone = new Set([...missed, ...findExpendable(left, MAX_EVENTS, active)]);
  if (gone.size === 0) return state;
  return {
    active,
    occurrences: withEnded(
      occurrences,
      (each) => gone.has(each),
      (event) => isAmong(active, event),
    ),
    isListCut: isListCut || [...gone].some(isUnread),
  };
}

/** Those that are too many. The oldest read ones go first, then the oldest of the lowest priority, but never what is shown. */
function findExpendable(
  occurrences: readonly Occurrence[],
  limit: number,
  active: ActiveEvents,
): readonly Occurrence[] {
  const surplus = occurrences.length - limit;
  if (surplus <= 0) return [];
  // Thousands may come at once: to sort them one by one would take too long.
  const byWorth = new Map<number, Occurrence[]>();
  for (const each of occurrences) {
    if (isAmong(active, each.event)) continue;
    const worth = isUnread(each) ? -priorityOf(each) : Number.NEGATIVE_INFINITY;
    const alike = byWorth.get(worth);
    if (alike) alike.push(each);
    else byWorth.set(worth, [each]);
  }
  const expendable = [...byWorth].sort(([one], [other]) => one - other).flatMap(([, alike]) => alike);
  return expendable.slice(0, surplus);
}
