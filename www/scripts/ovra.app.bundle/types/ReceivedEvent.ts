import type * as KZWEB2 from '../../api-v2';

/**
 * What an event takes of the live page. The two are followed apart: whoever rings is heard, and the picture stays as it is.
 */
export type EventPart = 'picture' | 'sound';

/** An event that a link of the active event-monitoring profile has raised. It is known by its `event`, that very object. */
export type ReceivedEvent = {
  event: KZWEB2.EventMonitorLinkEvent;
  time: Date;
  /** Whether somebody has looked into it, or the live page has shown it. */
  acknowledged: boolean;
  /** When it ends by itself, by `steadyNow`; without one it stays. */
  endsAt?: number;
};

/** Events that have become known at the same time. */
export type ReceivedEvents = { events: readonly KZWEB2.EventMonitorLinkEvent[]; time: Date };
