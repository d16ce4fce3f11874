import * as KZWEB2 from '../../../api-v2';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { Subscription } from './Subscription';

/** The notifications about one link of an event-monitoring profile. */
export class EventMonitorSubscription extends Subscription {
  readonly type = PushNotificationTypes.eventMonitoring;
  /**
   * The link's own profile is merged from those of several web services, and may name another one than the link, whose
   * web service watches the source.
   */
  readonly #asked: KZWEB2.EventMonitorProfile;

  constructor(
    readonly link: KZWEB2.EventMonitorLink,
    id: string,
  ) {
    const { service, profile } = link;
    if (!service || !profile) throw new Error('The link belongs to no profile.');
    super(service, id);
    this.#asked = new KZWEB2.EventMonitorProfile(service, profile.name);
  }

  getLink(): KZWEB2.EventMonitorLink {
    return this.link;
  }

  getGuid(): string {
    return this.link.guid;
  }

  getProfile(): KZWEB2.EventMonitorProfile | null {
    return this.link.profile;
  }

  getProfileName(): string | undefined {
    return this.link.profile?.name || undefined;
  }

  protected override send(
    method: 'subscribe' | 'unsubscribe',
    callback: KZWEB2.Callback,
    clientId: string,
  ): void {
    if (method === 'subscribe') this.#asked.pushNotificationSubscribe(callback, clientId, this.link);
    else this.#asked.pushNotificationUnsubscribe(callback, clientId, this.link);
  }
}
