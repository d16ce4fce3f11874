import type * as KZWEB2 from '../../api-v2';

/**
 * What an event takes of the live page. The two are followed apart: whoever rings is heard, and the picture stays as it is.
 */
export type EventPart = 'picture' | 'sound';

/**
 * Whose time stands still: of those who wait to be heard during a conversation, or of all that nobody has seen or heard yet.
 * Afterwards it is the time of those among them that still wait for their turn (`left`). Unless it is that of none, it is also the time
 * of those that wait for the end of what the user has chosen.
 */
export type HeldEvents = 'none' | 'left' | 'sounds' | 'all';

/** How far an event has come. All times are by `steadyNow`. */
export type Progress =
  /** Nobody has seen it yet, or only for a moment. */
  | { kind: 'waiting' }
  /**
   * It is only left in the list: nobody has seen it in its time or in an earlier run, or the user has asked for it. It takes the place
   * of nothing that happens now, until they ask for it again, and doesn't end by itself.
   */
  | { kind: 'kept'; since: number; wasShown: boolean }
  /** It is before the user. */
  | { kind: 'shown'; since: number }
  | { kind: 'seen' }
  /** Its time was up once it had been seen, or the user has cleared it. It is only known in case that it is told of once more. */
  | { kind: 'over'; since: number; wasShown: boolean };

/**
 * One time that something has triggered a link of the active event-monitoring profile. The list of events, its badge, the live
 * page and the notifications all go by this record. It is known by its `event`, that very object.
 */
export type Occurrence = {
  event: KZWEB2.EventMonitorLinkEvent;
  /** When it can have happened, by the clock of this device. `timesOf` gives that by the clock of its recorder. */
  from: Date;
  time: Date;
  /** Milliseconds by which the clock of its recorder was ahead then; missing until a live picture from there has told. */
  lead?: number;
  /** By when it had happened, by `steadyNow`. */
  happenedBy: number;
  progress: Progress;
  /** Whether its profile lists its events. */
  isListed: boolean;
  /** Whether the user has asked for it. Then it stays in the list until they clear it: they may want to see its recordings next. */
  isOpened?: true;
  /** Whether there is nothing to show of it for now, so that others have their turn. */
  isPassedOver?: true;
  /** When it ends by itself, by `steadyNow`; without one it stays. Infinite while its time stands still. */
  endsAt?: number;
};

/** An event as the list of events has it. */
export type ReceivedEvent = Pick<Occurrence, 'event'> & {
  /** When it can have happened, by the clock of its recorder. */
  from: Date;
  time: Date;
  /** Whether somebody has looked into it, or has seen it on the live page. */
  acknowledged: boolean;
};

/** The time from the first to the last moment, by the clock of this device, at which events can have been missed. */
export type Gap = { from: Date; until: Date };

/** Events that have become known at the same time. They can have happened between `from`, if it is given, and `time`, by the clock of this device. */
export type ReceivedEvents = { events: readonly KZWEB2.EventMonitorLinkEvent[]; from?: Date; time: Date };
