import type { ConnectionReport } from './AudioEngine';

/** Milliseconds before the first new attempt, and the most that it can become. */
const PAUSES = { first: 1000, longest: 30_000 };

/**
 * Tries again what has failed: after a second, then after twice as long each time, and at once when the network returns.
 */
export class Retry {
  readonly #attempt: () => void;
  readonly #report: (report: ConnectionReport) => void;
  #failures = 0;
  #timer: number | undefined;

  constructor(attempt: () => void, report: (report: ConnectionReport) => void) {
    this.#attempt = attempt;
    this.#report = report;
  }

  fail(): void {
    this.#failures++;
    if (this.#failures === 2) this.#report('failing');
    this.tryIn(Math.min(PAUSES.longest, PAUSES.first * 2 ** (this.#failures - 1)));
  }

  succeed(): void {
    this.#failures = 0;
    this.#report('sounding');
  }

  tryIn(pause: number): void {
    this.cancel();
    this.#timer = window.setTimeout(this.#tryNow, pause);
    window.addEventListener('online', this.#tryNow);
  }

  cancel(): void {
    clearTimeout(this.#timer);
    window.removeEventListener('online', this.#tryNow);
  }

  readonly #tryNow = () => {
    this.cancel();
    this.#attempt();
  };
}
