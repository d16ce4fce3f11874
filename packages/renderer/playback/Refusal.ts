type State = { name: 'none' } | { name: 'awaited'; since: number } | { name: 'passedOver'; until: number };

/**
 * What becomes of a running recording that is listed, but refused. At first it is awaited, since that may be a hiccup, or the end of
 * a log-in. From then on it is passed over, up to where the next stretch begins.
 */
export class Refusal {
  #state: State = { name: 'none' };

  /**
   * @param nextStart when the next stretch begins
   * @param patience milliseconds for which it is awaited
   */
  note(nextStart: number, patience: number): 'awaited' | 'passedOver' {
    const now = performance.now();
    if (this.#state.name === 'none') this.#state = { name: 'awaited', since: now };
    else if (this.#state.name === 'passedOver' || now - this.#state.since >= patience)
      this.#state = { name: 'passedOver', until: nextStart };
    return this.#state.name;
  }

  /** Nothing counts as recorded at a time. */
  passesOver(time: number): boolean {
    return this.#state.name === 'passedOver' && time < this.#state.until;
  }

  end(): void {
    this.#state = { name: 'none' };
  }
}
