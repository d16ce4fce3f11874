import { noop } from 'es-toolkit';
import { followStores } from '../../libs/followStores';
import PushNotificationsStore from '../../stores/PushNotificationsStore';

/** Has the web services notify this device of what the user has chosen, once the push network knows the device. */
export class PushClientManager {
  #stop: () => void = followStores([PushNotificationsStore], () => {
    if (PushNotificationsStore.getState().registration) void this.#start();
  });

  cleanup(): void {
    this.#stop();
    this.#stop = noop;
  }

  async #start(): Promise<void> {
    const stopWaiting = this.#stop;
    const { followSubscriptions } = await import('../pushClients/followSubscriptions');
    if (this.#stop !== stopWaiting) return;
    stopWaiting();
    this.#stop = followSubscriptions();
  }
}
