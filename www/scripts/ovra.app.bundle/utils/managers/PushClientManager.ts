import { noop } from 'es-toolkit';
import { followStores } from '../../libs/followStores';
import { loadPersistently } from '../../libs/loadPersistently';
import PushNotificationsStore from '../../stores/PushNotificationsStore';

/** Has the web services notify this device of what the user has chosen, once the push network knows the device. */
export class PushClientManager {
  readonly #ending = new AbortController();
  #following: Promise<() => void> | undefined;
  readonly #stopWaiting = followStores(() => {
    if (PushNotificationsStore.getState().registration) this.#following ??= follow(this.#ending.signal);
  });

  cleanup(): void {
    this.#stopWaiting();
    this.#ending.abort();
    void this.#following?.then((stop) => stop(), noop);
  }
}

async function follow(signal: AbortSignal): Promise<() => void> {
  const { followSubscriptions } = await loadPersistently(
    () => import('../pushClients/followSubscriptions'),
    signal,
  );
  return followSubscriptions();
}
