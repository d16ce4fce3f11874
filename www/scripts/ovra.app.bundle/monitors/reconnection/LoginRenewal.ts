import { type LinkState, Repetition } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import { UxConstants } from '../../libs/UxConstants';
import { getServiceKey } from '../../types/StoreUtils';

/**
 * Has the log-in to a web service, or to one of its recorders, replaced whenever it is lost: at once as a rule. Every new one is
 * checked at once, so where each is lost again, one log-in would chase the other. Those come after growing pauses, unless the user
 * taps on something that needs them.
 */
export class LoginRenewal {
  readonly #repetition: Repetition;
  /** `asking` until the new log-in has held for a minute. */
  #state: LinkState = 'known';
  #replace: (() => void) | undefined;
  #replacedAt = Number.NEGATIVE_INFINITY;

  constructor(service: KZWEB2.Service) {
    this.#repetition = new Repetition({
      owner: getServiceKey(service), // that of a recorder is also hurried whenever others have been logged in to
      getState: () => this.#state,
      ask: () => this.#replaceNow(),
    });
  }

  /** To be called when the newest log-in is lost. `replace` is to do nothing if there is another one by then. */
  begin(replace: () => void): void {
    this.#replace = replace;
    const hasHeld = performance.now() - this.#replacedAt >= UxConstants.interval.keepAlive;
    this.#state = hasHeld ? 'known' : 'failed';
    this.#repetition.follow();
    if (hasHeld) this.#replaceNow();
  }

  /** Replaces it at once if it is lost. */
  hurry(): void {
    this.#repetition.repeat();
  }

  stop(): void {
    this.#repetition.stop();
  }

  /** The repetition isn't told before the next loss: what hurries it until then must not count for that. */
  #replaceNow(): void {
    this.#replacedAt = performance.now();
    this.#state = 'asking';
    this.#replace?.();
  }
}
