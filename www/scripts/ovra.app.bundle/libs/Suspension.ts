/**
 * Something that stands still for one or more reasons: it is stopped at the first, and goes on when the last has
 * ended. Two owners that each stopped it by themselves would take each other's stop for the state to return to.
 */
export class Suspension<Reason extends string> {
  readonly #reasons = new Set<Reason>();
  readonly #stop: () => () => void;
  #goOn: (() => void) | undefined;

  /** @param stop gives the way back to how things were */
  constructor(stop: () => () => void) {
    this.#stop = stop;
  }

  suspend(reason: Reason): void {
    this.#reasons.add(reason);
    this.#goOn ??= this.#stop();
  }

  release(reason: Reason): void {
    this.#reasons.delete(reason);
    if (this.#reasons.size > 0) return;
    const goOn = this.#goOn;
    this.#goOn = undefined;
    goOn?.();
  }

  /** Whether it stands still for this reason, or for any where none is given. */
  isSuspended(reason?: Reason): boolean {
    return reason ? this.#reasons.has(reason) : this.#reasons.size > 0;
  }
}
