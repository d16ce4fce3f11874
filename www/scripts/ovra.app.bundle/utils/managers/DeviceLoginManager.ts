import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { followStores } from '../../libs/followStores';
import { LONGEST_TIMER } from '../../libs/longestTimer';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';

/** Has each log-in to a device forgotten once it has expired, so that whoever shows it hears of that. */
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
    const forget = () => {
      SecurityIntegrationsActions.forgetExpiredLogins();
      this.#wait();
    };
    this.#timer = window.setTimeout(forget, Math.min(end - Date.now(), LONGEST_TIMER));
  }
}

/** In milliseconds since 1970. */
function findNextEnd(): number {
  const inForce = SecurityIntegrationsStore.getAllDevices();
  const kept = SecurityIntegrationsStore.getState().loginData;
  const ends = [...inForce, ...kept].flatMap(({ tokenExpiration }) => tokenExpiration ?? []);
  return Math.min(...ends.map(Number));
}
