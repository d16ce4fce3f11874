/** A client that shows what others push to it. Its name and what it can show belong to each recorder, by id. */
export type Display = {
  guid: string;
  id: string;
  maxPanels: number;
  names: Record<number, string>;
  capabilities: Record<number, number[]>;
  /** When it last asked for messages, in milliseconds since 1970. */
  seenAt: number;
};

/** What a display gets. `content` is as one of `VideoPushMessageTypes` wants it, or as a test does. */
export type PushedEvent = { type: number; sender: string; content: unknown };

/** The clients that show what others push to them. */
export type DisplaySteering = {
  displays(): Display[];
  /** Adds a display that is always there, and fetches its messages after some milliseconds, or never. */
  addDisplay(name: string, fetchesAfter?: number): void;
  /** Puts something among the messages of a display, by its GUID. */
  pushTo(guid: string, event: PushedEvent): void;
  /** Forgets all devices that are notified and all displays, as a restart does. */
  forgetClients(): void;
};
