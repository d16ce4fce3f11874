import { EventMonitorProfileTypes } from '../head/eventTypes';
import type { Service } from '../Service';
import type { EventMonitorLink } from './EventMonitorLink';

/** A set of links that a client watches together. Its name identifies it on the web service. */
export class EventMonitorProfile {
  constructor(
    public service: Service | null = null,
    public name = '',
    public type: number = EventMonitorProfileTypes.unknown,
    public description = '',
    public showEventsList = false,
    public showNewest = false,
    public events: EventMonitorLink[] = [],
  ) {}
}
