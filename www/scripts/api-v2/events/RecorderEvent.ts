import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

/** A further item that an event concerns, besides its device. */
export class EventExtraInfo {
  constructor(
    readonly server: Server,
    readonly id: ItemId,
    readonly type: number,
  ) {}
}

/** Something that a recorder reports as going on. Published as `Event`. */
export class RecorderEvent {
  /** @param time when the event was triggered; null when the recorder's text can't be read */
  constructor(
    readonly server: Server,
    readonly type: number,
    readonly time: Date | null,
    readonly deviceId: ItemId | null = null,
    readonly extraInfo: EventExtraInfo | null = null,
  ) {}
}
