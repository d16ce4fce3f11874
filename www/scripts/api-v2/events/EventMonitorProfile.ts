import { administer } from '../admin/administer';
import { EventMonitorProfileTypes } from '../head/eventTypes';
import type { Callback } from '../request/call';
import type { Service } from '../Service';
import type { EventMonitorLink, EventMonitorLinkEvent } from './EventMonitorLink';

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

  /**
   * Asks which links were triggered lately. The list is there in any case, and empty after a failure. Of those links that the
   * profile has here not yet, only the GUIDs are told.
   *
   * @param duration how far to look back, in seconds; the web service remembers one minute
   * @param timeout milliseconds after which the question is given up
   */
  checkEventLinks(
    callback: Callback<[events: EventMonitorLinkEvent[], unknown: string[]]>,
    duration = 3,
    timeout?: number,
  ): void {
    administer(callback, (calls) => calls.checkEventLinks(this, callback, duration, timeout));
  }

  /** Changes the profile itself on the web service, and none of its links. */
  update(callback: Callback): void {
    administer(callback, (calls) => calls.updateProfile(this, callback));
  }

  /** Adds a link on the web service and updates it from the reply. Putting it into `events` is up to the caller. */
  addLink(callback: Callback<[link: EventMonitorLink]>, link: EventMonitorLink): void {
    administer(callback, (calls) => calls.addLink(this, callback, link));
  }

  removeLink(callback: Callback, link: EventMonitorLink): void {
    administer(callback, (calls) => calls.removeLink(this, callback, link));
  }

  deleteProfile(callback: Callback): void {
    administer(callback, (calls) => calls.deleteProfile(this, callback));
  }

  /** @param clientId what `PushNotification.registerClient` has given */
  pushNotificationSubscribe(callback: Callback, clientId: string, link: EventMonitorLink): void {
    administer(callback, (calls) => calls.changeLinkPush(this, 'POST', callback, clientId, link));
  }

  pushNotificationUnsubscribe(callback: Callback, clientId: string, link: EventMonitorLink): void {
    administer(callback, (calls) => calls.changeLinkPush(this, 'DELETE', callback, clientId, link));
  }
}
