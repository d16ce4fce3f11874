import type * as KZWEB2 from '../../api-v2';
import type { PushClient } from '../types/PushNotificationTypes';
import { getServiceKey } from '../types/StoreUtils';
import { addFarewell } from './farewells';
import PushNotificationsActions from './PushNotificationsActions';

/** Ends when a web service has answered the last unregistration, by service key. */
const dismissals = new Map<string, Promise<unknown>>();

/**
 * Has a web service forget this device, with all that it was to be notified of. The log-in waits for that, and so does a
 * page that is about to be loaded anew.
 */
export function dismissPushClient({ service, id }: PushClient): Promise<KZWEB2.ResponseStatus> {
  const key = getServiceKey(service);
  const asked = service.snapshot(); // it may move to another address meanwhile
  const heard = new Promise<KZWEB2.ResponseStatus>((resolve) => {
    const take = (status: KZWEB2.ResponseStatus) => {
      if (status.success) PushNotificationsActions.clientDismissed({ service: asked, id });
      resolve(status);
    };
    asked.pushNotification.unregisterClient(take, id, true);
  });
  dismissals.set(key, heard);
  addFarewell(`${key}|push`, heard);
  return heard;
}

/** The device would get the same id again, and lose it to an unregistration that arrives later. */
export const untilDismissed = (serviceKey: string): Promise<unknown> =>
  dismissals.get(serviceKey) ?? Promise.resolve();
