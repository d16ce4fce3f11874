import { steadyNow } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import { toSteadyTime } from '../../libs/steadyTimes';
import type { Occurrence, Progress, ReceivedEvents } from '../../types/Occurrence';
import ClockStore from '../ClockStore';
import { getLinkIdentity, isSameOrigin } from './copiedLinks';
import { getLinkSideKey } from './linkSides';

/* The records of what has happened while a profile runs: how each begins, what the user sees of it, and how it ends. */

type Event = KZWEB2.EventMonitorLinkEvent;

/** Milliseconds for which web services can tell what has happened. */
export const MEMORY = 60_000;

/** Milliseconds for which an event is known that is over: an answer takes a while on its way. */
const KEPT = MEMORY + 10_000;

/** Milliseconds for which an event has to stay until somebody can have seen it: its picture takes a moment to come. */
export const GLANCE = 1500;

/** Milliseconds by which the clocks of a phone, a recorder and a push network may well differ. */
const CLOCK_DIFFERENCE = 60_000;

const { None } = KZWEB2.EventMonitorLinkTargetTypes;

// Thousands may come at once, and JSON takes longer.
const textOf = ({ eventLink, sourceId, extraId }: Event) =>
  `${getLinkIdentity(eventLink)}\n${sourceId}\n${extraId}`;

/** The key of the recorder that tells of an event. */
export const getSourceKey = ({ eventLink }: Event): string | undefined =>
  eventLink?.source ? getLinkSideKey(eventLink.source) : undefined;

const findLead = (event: Event): number | undefined => ClockStore.getLead(getSourceKey(event));

/**
 * Notes how far the clocks of recorders are ahead for those events that came before a live picture had told it. That holds for good:
 * when a clock is set, what was recorded before stays where it lies.
 */
export function withLeads(occurrences: readonly Occurrence[]): readonly Occurrence[] {
  const isSettled = ({ event, lead }: Occurrence) => lead !== undefined || findLead(event) === undefined;
  if (occurrences.every(isSettled)) return occurrences;
  return occurrences.map((each) => (isSettled(each) ? each : { ...each, lead: findLead(each.event) }));
}

/** When an event can have happened, by the clock of its recorder, as far as that is known. */
export const timesOf = ({ from, time, lead = 0 }: Occurrence): Pick<Occurrence, 'from' | 'time'> => ({
  from: new Date(from.getTime() + lead),
  time: new Date(time.getTime() + lead),
});

export const isOver = ({ progress }: Occurrence): boolean => progress.kind === 'over';

export const isKept = ({ progress }: Occurrence): boolean => progress.kind === 'kept';

/** Whether the user sees an event, or has seen it. */
export const wasShown = ({ progress }: Occurrence): boolean =>
  progress.kind === 'over' || progress.kind === 'kept'
    ? progress.wasShown
    : progress.kind === 'shown' || progress.kind === 'seen';

/** Whether nobody has seen an event for long enough. */
export const isUnread = ({ progress }: Occurrence): boolean =>
  progress.kind === 'kept' ? !progress.wasShown : progress.kind === 'waiting' || progress.kind === 'shown';

/** @param happenedBy by when they had happened, by `steadyNow` */
export function createOccurrences(
  { events, from, time }: ReceivedEvents,
  isListed: boolean,
  happenedBy = steadyNow(),
): readonly Occurrence[] {
  // Thousands may come at once: what they have in common is the same record.
  const byLink = new Map<KZWEB2.EventMonitorLink | null, Omit<Occurrence, 'event'>>();
  const describe = (event: Event): Omit<Occurrence, 'event'> => {
    const { eventLink } = event;
    return {
      from: from ?? time,
      time,
      lead: findLead(event),
      happenedBy,
      progress: { kind: 'waiting' },
      isListed,
      ...(eventLink?.target?.type === None && { isPassedOver: true }), // another recorder may yet tell what it shows
      endsAt: getEnd(event, happenedBy),
    };
  };
  return events.map((event) => {
    const common = byLink.get(event.eventLink) ?? describe(event);
    byLink.set(event.eventLink, common);
    return { event, ...common };
  });
}

/** An event that the user has opened by its notification, which tells when it has happened by the clock of its recorder. */
export function createOpened(event: Event, time: Date, isListed: boolean): Occurrence {
  const now = steadyNow();
  const lead = findLead(event) ?? 0;
  const happenedAt = new Date(time.getTime() - lead);
  const age = Date.now() - happenedAt.getTime();
  return {
    event,
    from: happenedAt,
    time: happenedAt,
    lead,
    happenedBy: age > CLOCK_DIFFERENCE ? now - age : now,
    progress: { kind: 'waiting' },
    isListed,
    endsAt: getEnd(event, now),
  };
}

/** An event that the user has to clear by hand never ends by itself, whatever its time-out. */
const getEnd = ({ eventLink }: Event, now: number) =>
  eventLink && !eventLink.confirm && eventLink.timeout > 0 ? now + eventLink.timeout * 1000 : undefined;

/** When the time of an event is up, by `steadyNow`. What is before the user stays until they can have seen it. */
export const getEndTime = ({ endsAt = Number.POSITIVE_INFINITY, progress }: Occurrence): number =>
  progress.kind === 'shown' ? Math.max(endsAt, progress.since + GLANCE) : endsAt;

/** Has an event stay in the list. One that nobody has seen waits there until the user asks for it, however long that takes. */
export const toKept = ({ endsAt: _, ...occurrence }: Occurrence, now = steadyNow()): Occurrence => ({
  ...occurrence,
  progress: { kind: 'kept', since: now, wasShown: wasShown(occurrence) },
});

/** Whether nobody has seen an event in its time. One without a time-out ends only when the user clears it. */
export const isMissed = (occurrence: Occurrence): boolean =>
  isKept(occurrence) && isUnread(occurrence) && getEnd(occurrence.event, 0) !== undefined;

/** Keeps some events from ending by themselves. Those that no longer are among them last their full time from now on. */
export function withHeldEnds(
  occurrences: readonly Occurrence[],
  isHeld: (occurrence: Occurrence) => boolean,
): readonly Occurrence[] {
  const now = steadyNow();
  const isSettled = (each: Occurrence) =>
    each.endsAt === undefined ||
    each.endsAt <= now ||
    (each.endsAt === Number.POSITIVE_INFINITY) === isHeld(each);
  if (occurrences.every(isSettled)) return occurrences;
  return occurrences.map((each) => {
    if (isSettled(each)) return each;
    return { ...each, endsAt: isHeld(each) ? Number.POSITIVE_INFINITY : getEnd(each.event, now) };
  });
}

/** Has an event begin anew that the user asks for: it may just have ended, be about to, have nothing to show, or be kept. */
export const withTurn = (occurrences: readonly Occurrence[], event: Event): readonly Occurrence[] =>
  occurrences.map((each) => {
    if (each.event !== event) return each;
    const { isPassedOver: _, ...occurrence } = each;
    const progress: Progress = isOver(each) || isKept(each) ? { kind: 'waiting' } : each.progress;
    return { ...occurrence, progress, isOpened: true, endsAt: getEnd(event, steadyNow()) };
  });

/**
 * Those events that an answer brings for the first time. Answers overlap, and don't tell when anything has happened. So each event
 * that may be among those that are told stands for one of the same kind.
 *
 * @param since from when on the answer tells, by `steadyNow`
 */
export function findNew(
  occurrences: readonly Occurrence[],
  told: readonly Event[],
  since: number,
): readonly Event[] {
  if (told.length === 0) return told;
  const known = new Map<string, number>();
  for (const { event, happenedBy } of occurrences) {
    if (happenedBy < since) continue;
    const text = textOf(event);
    known.set(text, (known.get(text) ?? 0) + 1);
  }
  if (known.size === 0) return told;
  return told.filter((event) => {
    const text = textOf(event);
    const left = known.get(text) ?? 0;
    known.set(text, left - 1);
    return left <= 0;
  });
}

/**
 * From when on an answer has to tell so that it holds each known event either for certain or not at all. One that may have happened
 * just before would stand for a later one of the same kind, of which nobody would hear.
 *
 * @param since from when on it is needed, by `steadyNow`
 * @param delay milliseconds by which it may begin later, since the question takes a while on its way
 */
export function findClearStart(occurrences: readonly Occurrence[], since: number, delay: number): number {
  const latestFirst = occurrences.toSorted((one, other) => other.happenedBy - one.happenedBy);
  return latestFirst.reduce(
    (start, { from, happenedBy }) =>
      happenedBy < start ? start : Math.min(start, toSteadyTime(from) - delay),
    since,
  );
}

/**
 * The records of the events of which a notification may tell; the one whose time is the nearest comes first.
 *
 * @param arrivedAt when that has come, by `steadyNow`, where somebody knows: the event may be over since
 * @param difference milliseconds by which the times may differ
 */
export function listNotified(
  occurrences: readonly Occurrence[],
  event: Event,
  time: Date,
  arrivedAt?: number,
  difference = CLOCK_DIFFERENCE,
): readonly Occurrence[] {
  const isMeant = ({ event: { eventLink, sourceId, extraId } }: Occurrence) =>
    `${sourceId}\n${extraId}` === `${event.sourceId}\n${event.extraId}` &&
    isSameOrigin(eventLink, event.eventLink);
  const asOf = arrivedAt ?? steadyNow();
  const wasOver = ({ progress }: Occurrence) => progress.kind === 'over' && progress.since <= asOf;
  // One comes soon after its event, whatever its recorder takes for the time.
  const delayOf = (each: Occurrence) =>
    findLead(each.event) !== undefined || arrivedAt === undefined
      ? Number.POSITIVE_INFINITY
      : Math.abs(arrivedAt - each.happenedBy);
  const distanceOf = (each: Occurrence) => {
    const { from, time: until } = timesOf(each);
    const distance = Math.max(from.getTime() - time.getTime(), time.getTime() - until.getTime(), 0);
    return Math.min(distance, delayOf(each));
  };
  return occurrences
    .filter((each) => !wasOver(each) && isMeant(each) && distanceOf(each) <= difference)
    .toSorted((one, other) => distanceOf(one) - distanceOf(other) || other.happenedBy - one.happenedBy);
}

/** Changes how far some events have come. The very same records come back where that is none. */
export function withProgress(
  occurrences: readonly Occurrence[],
  next: (occurrence: Occurrence) => Progress,
): readonly Occurrence[] {
  const first = occurrences.findIndex((each) => next(each) !== each.progress);
  if (first < 0) return occurrences;
  return occurrences.map((each, index) => {
    const progress = index < first ? each.progress : next(each);
    return progress === each.progress ? each : { ...each, progress };
  });
}

/**
 * Marks some events as read. One that has nothing to show for now needs no turn any more. A kept one stays in the list, since whoever
 * replays it may want to do so again.
 */
export function withRead(
  occurrences: readonly Occurrence[],
  isRead: (event: Event) => boolean,
): readonly Occurrence[] {
  const isMeant = (each: Occurrence) => isUnread(each) && isRead(each.event);
  if (!occurrences.some(isMeant)) return occurrences;
  return occurrences.map((each) => {
    if (!isMeant(each)) return each;
    const { isPassedOver: _, progress, ...occurrence } = each;
    const read: Progress = progress.kind === 'kept' ? { ...progress, wasShown: true } : { kind: 'seen' };
    return { ...occurrence, progress: read };
  });
}

/** Notes which events are before the user from now on. What leaves them too soon waits again. */
export function withShown(
  occurrences: readonly Occurrence[],
  shown: readonly Event[],
): readonly Occurrence[] {
  const now = steadyNow();
  return withProgress(occurrences, ({ event, progress }) => {
    if (progress.kind === 'waiting') return shown.includes(event) ? { kind: 'shown', since: now } : progress;
    if (progress.kind !== 'shown') return progress;
    if (now - progress.since >= GLANCE) return { kind: 'seen' };
    return shown.includes(event) ? progress : { kind: 'waiting' };
  });
}

/** Ends some events, and forgets those of which no answer can tell any more. */
export function withEnded(
  occurrences: readonly Occurrence[],
  hasEnded: (occurrence: Occurrence) => boolean,
  isInUse: (event: Event) => boolean,
  now = steadyNow(),
): readonly Occurrence[] {
  const over = { kind: 'over', since: now } as const;
  const [seen, unseen] = [
    { ...over, wasShown: true },
    { ...over, wasShown: false },
  ]; // thousands may share them
  const ended = withProgress(occurrences, (each) => {
    if (isOver(each) || !hasEnded(each)) return each.progress;
    return wasShown(each) ? seen : unseen;
  });
  const isKnown = (each: Occurrence) => !isOver(each) || each.happenedBy >= now - KEPT || isInUse(each.event);
  return ended.every(isKnown) ? ended : ended.filter(isKnown);
}
