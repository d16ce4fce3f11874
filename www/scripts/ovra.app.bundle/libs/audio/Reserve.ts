// All times are milliseconds.

/** A change of speed beyond this would be heard. */
const MAX_CORRECTION = 0.005;

/** In which time the speed would make up for a difference. Quicker, and it would follow every late packet. */
const CORRECTION_TIME = 10_000;

/** Over which time the reserve is averaged. */
const AVERAGING_TIME = 2000;

/** So much more than needed is skipped once it has lain unused for so long. */
const SURPLUS = { size: 250, patience: 5000 };

/**
 * For how long live sound goes on when nothing more comes. No clock of a recorder runs exactly like that of the phone, so
 * the reserve would run out or grow, and with it the delay. A slightly different speed holds it.
 */
export class Reserve {
  readonly target: number;
  #average: number;
  #measuredAt = 0;
  #least = Number.POSITIVE_INFINITY;
  #surplusSince = 0;

  constructor(target: number) {
    this.target = this.#average = target;
  }

  /** Begins anew, with the reserve as it should be. */
  reset(): void {
    this.#average = this.target;
    this.#measuredAt = 0;
    this.#least = Number.POSITIVE_INFINITY;
  }

  /** Takes what is left just before something new comes, and gives how much of it is to be skipped. */
  measure(reserve: number, now: number): number {
    const passed = this.#measuredAt ? now - this.#measuredAt : 0;
    this.#measuredAt = now;
    this.#average += (reserve - this.#average) * (1 - Math.exp(-passed / AVERAGING_TIME));

    if (reserve - this.target < SURPLUS.size) {
      this.#least = Number.POSITIVE_INFINITY;
      return 0;
    }
    if (this.#least === Number.POSITIVE_INFINITY) this.#surplusSince = now;
    this.#least = Math.min(this.#least, reserve);
    if (now - this.#surplusSince < SURPLUS.patience) return 0;
    const surplus = this.#least - this.target;
    this.reset();
    return surplus;
  }

  /** Above 1 where there is more than needed. */
  get speed(): number {
    const correction = (this.#average - this.target) / CORRECTION_TIME;
    return 1 + Math.max(-MAX_CORRECTION, Math.min(MAX_CORRECTION, correction));
  }
}
