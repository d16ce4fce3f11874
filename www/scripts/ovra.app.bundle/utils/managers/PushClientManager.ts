import { followStores } from '../../libs/followStores';
import { beginLate } from '../../libs/loadPersistently';
import PushNotificationsStore from '../../stores/PushNotificationsStore';

/** Has the web services notify this device of what the user has chosen, once the push network knows the device. */
export class PushClientManager {
  #stopFollowing: (() => void) | undefined;
  readonly #stopWaiting = followStores(() => {
    if (PushNotificationsStore.getState().registration) this.#stopFollowing ??= beginLate(loadFollowing);
  });

  cleanup(): void {
    this.#stopWaiting();
    this.#stopFollowing?.();
  }
}

const loadFollowing = async () => (await import('../pushClients/followSubscriptions')).followSubscriptions;
