import { listPressed } from '@brinmoor/presses';

type IdleSteps = {
  /** A whole period has passed without activity. Called once, however long that goes on. */
  onIdle: () => void;
  /** The first activity after that. */
  onActive: () => void;
};

/**
 * Counts from its creation, and anew from every activity. An activity only notes its time, so that a moving finger
 * costs nothing: the timer finds the note when it ends, and then waits for the rest.
 */
export class IdleTimer {
  /** Milliseconds. A change applies from the next activity. */
  period: number;
  readonly #steps: IdleSteps;
  #count: { period: number; timer: number; lastActivity?: number } | 'idle' | 'stopped' = 'stopped';

  constructor(period: number, steps: IdleSteps) {
    this.period = period;
    this.#steps = steps;
    this.#wait(period, period);
  }

  noteActivity(): void {
    const count = this.#count;
    if (count === 'stopped') return;
    if (count !== 'idle' && count.period === this.period) {
      count.lastActivity = performance.now();
      return;
    }
    this.stop();
    this.#wait(this.period, this.period);
    if (count === 'idle') this.#steps.onActive();
  }

  stop(): void {
    if (typeof this.#count === 'object') clearTimeout(this.#count.timer);
    this.#count = 'stopped';
  }

  #wait(period: number, rest: number): void {
    this.#count = { period, timer: window.setTimeout(() => this.#onTimer(), rest) };
  }

  #onTimer(): void {
    if (typeof this.#count !== 'object') return;
    const { period, lastActivity } = this.#count;
    const rest = lastActivity === undefined ? 0 : lastActivity + period - performance.now();
    const isHolding = listPressed().length > 0; // as a button to speak, without a movement
    if (isHolding || rest > 0) {
      this.#wait(period, isHolding ? period : rest);
      return;
    }
    this.#count = 'idle';
    this.#steps.onIdle();
  }
}
