import type * as KZWEB2 from '../../api-v2';

/** An event that the active event-monitoring profile has reported. */
export type ReceivedEvent = {
  event: KZWEB2.EventMonitorLinkEvent;
  time: Date;
  /** Whether somebody has looked into it, or the live page has shown it. */
  acknowledged: boolean;
};
