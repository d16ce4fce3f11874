import * as KZWEB2 from '../../../api-v2';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { Subscription } from './Subscription';

/** The notifications about one link of an event-monitoring profile. */
export class EventMonitorSubscription extends Subscription {
  readonly type = PushNotificationTypes.eventMonitoring;
  protected readonly subject = 'event monitoring event';
  #link: KZWEB2.EventMonitorLink;

  constructor(link: KZWEB2.EventMonitorLink, id: string) {
    if (!link.service || !link.profile) throw new Error('The link belongs to no profile.');
    super(link.service, id);
    this.#link = link;
  }

  /** Goes by the link as it is listed now: its profile may have another name. */
  follow(link: KZWEB2.EventMonitorLink): void {
    this.#link = link;
  }

  getLink(): KZWEB2.EventMonitorLink {
    return this.#link;
  }

  getGuid(): string {
    return this.#link.guid;
  }

  getProfile(): KZWEB2.EventMonitorProfile | null {
    return this.#link.profile;
  }

  getProfileName(): string | undefined {
    return this.#link.profile?.name || undefined;
  }

  protected override send(
    method: 'subscribe' | 'unsubscribe',
    callback: KZWEB2.Callback,
    clientId: string,
  ): void {
    // The link's own profile is merged from those of several web services, and may name another one than the link, whose web
    // service watches the source.
    const asked = new KZWEB2.EventMonitorProfile(this.service, this.getProfileName());
    if (method === 'subscribe') asked.pushNotificationSubscribe(callback, clientId, this.#link);
    else asked.pushNotificationUnsubscribe(callback, clientId, this.#link);
  }
}
