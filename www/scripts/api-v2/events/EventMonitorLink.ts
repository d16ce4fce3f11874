import { administer } from '../admin/administer';
import { EventMonitorLinkSourceTypes, EventMonitorLinkTargetTypes } from '../head/eventTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Service } from '../Service';
import type { EventMonitorProfile } from './EventMonitorProfile';

export class EventMonitorLinkSource {
  /**
   * @param server the session id of the item's recorder
   * @param extraId an analytic rule or a kind of health report
   * @param any whether any item of the type triggers the link
   */
  constructor(
    public server = '',
    public id: ItemId = '',
    public type: number = EventMonitorLinkSourceTypes.None,
    public extraId = '',
    public any = false,
  ) {}
}

export class EventMonitorLinkTarget {
  /**
   * @param server the session id of the item's recorder
   * @param value the item's id, or its name where items have no id
   * @param extraId a digital preset
   * @param folders the names of the folders that lead to an item without an id, such as a view
   */
  constructor(
    public server = '',
    public value: ItemId = '',
    public type: number = EventMonitorLinkTargetTypes.None,
    public extraId = '',
    public folders: readonly string[] = [],
  ) {}
}

/** Joins something that happens to what the client then shows or does. */
export class EventMonitorLink {
  /**
   * @param priority 1 to 10, of which 1 is the highest
   * @param confirm whether the user has to clear the event by hand: it then has no end, whatever `timeout` says
   * @param timeout how long the event lasts, 0 to 60 seconds; 0 for no end
   */
  constructor(
    public service: Service | null = null,
    public profile: EventMonitorProfile | null = null,
    public guid = '',
    public source: EventMonitorLinkSource | null = null,
    public target: EventMonitorLinkTarget | null = null,
    public priority = 1,
    public confirm = false,
    public timeout = 0,
    public message = '',
  ) {}

  /** Brings the link to its present state on the web service. */
  applyUpdate(callback: Callback): void {
    administer(callback, (calls) => calls.updateLink(this, callback));
  }
}

/** A link that was triggered, and by which item. */
export class EventMonitorLinkEvent {
  constructor(
    readonly eventLink: EventMonitorLink | null = null,
    readonly sourceId: ItemId = '',
    readonly extraId: ItemId = '',
  ) {}
}
