import type * as KZWEB2 from '../../api-v2';
import type { PushClient } from '../types/PushNotificationTypes';
import { getServiceKey } from '../types/StoreUtils';
import { addFarewell } from './farewells';
import PushNotificationsActions from './PushNotificationsActions';

/** Ends when a web service has answered the last unregistration, by service key. */
const dismissals = new Map<string, Promise<void>>();

/**
 * Has a web service forget this device, with all that it was to be notified of. The log-in waits for that, and so does a
 * page that is about to be loaded anew.
 */
export function dismissPushClient({ service, id }: PushClient): Promise<void> {
  const key = getServiceKey(service);
  const asked = service.snapshot(); // it may move to another address meanwhile
  const heard = new Promise<void>((resolve) => {
    const take = ({ success }: KZWEB2.ResponseStatus) => {
      if (success) PushNotificationsActions.clientDismissed({ service: asked, id });
      resolve();
    };
    asked.pushNotification.unregisterClient(take, id, true);
  });
  dismissals.set(key, heard);
  addFarewell(`${key}|push`, heard);
  return heard;
}

/** The device would get the same id again, and lose it to an unregistration that arrives later. */
export const untilDismissed = (serviceKey: string): Promise<void> =>
  dismissals.get(serviceKey) ?? Promise.resolve();
