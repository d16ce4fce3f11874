import { followStores } from '../../libs/followStores';
import PushNotificationsStore from '../../stores/PushNotificationsStore';

/** Has the web services notify this device of what the user has chosen, once the push network knows the device. */
export class PushClientManager {
  #following: Promise<() => void> | undefined;
  readonly #stopWaiting = followStores([PushNotificationsStore], () => {
    if (PushNotificationsStore.getState().registration) this.#following ??= follow();
  });

  cleanup(): void {
    this.#stopWaiting();
    void this.#following?.then((stop) => stop());
  }
}

async function follow(): Promise<() => void> {
  const { followSubscriptions } = await import('../pushClients/followSubscriptions');
  return followSubscriptions();
}
