/*
 * Keeps one timer set for the earliest token end among the devices and the kept log-ins. It is set
 * again whenever the followed stores call back; when it fires, the devices that hold a token but
 * no longer count as logged in go to one action, and the wait starts over.
 */
import type * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { followStores } from '../../libs/followStores';
import { LONGEST_TIMER } from '../../libs/longestTimer';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';

/** Ends each log-in to a device once it has run out, so that whoever shows it hears of that. */
export class DeviceLoginManager {
  #timer: number | undefined;
  readonly #unfollow = followStores(() => this.#wait());

  cleanup(): void {
    this.#unfollow();
    clearTimeout(this.#timer);
  }

  #wait(): void {
    clearTimeout(this.#timer);
    const end = findNextEnd();
    if (end === Number.POSITIVE_INFINITY) return;
    const endExpired = () => {
      const isOver = (device: KZWEB2.SecurityIntegrationsDevice) =>
        device.token !== null && !device.isLoggedIn();
      SecurityIntegrationsActions.endExpiredLogins(SecurityIntegrationsStore.getAllDevices().filter(isOver));
      this.#wait();
    };
    // A longer delay would overflow setTimeout and fire at once. Waking early does no harm: the
    // filter decides anew.
    this.#timer = window.setTimeout(endExpired, Math.min(end - Date.now(), LONGEST_TIMER));
  }
}

/** In milliseconds since 1970. */
function findNextEnd(): number {
  const inForce = SecurityIntegrationsStore.getAllDevices();
  const kept = SecurityIntegrationsStore.getState().loginData;
  const ends = [...inForce, ...kept].flatMap(({ tokenExpiration }) => tokenExpiration ?? []);
  // Without any end this is Infinity, which sets no timer.
  return Math.min(...ends.map(Number));
}
