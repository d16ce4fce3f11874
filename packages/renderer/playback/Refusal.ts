/**
 * What becomes of a running recording that is listed, but refused. The first time it is awaited, since that may be a hiccup.
 * From then on it is passed over, up to where the next stretch begins.
 */
export class Refusal {
  #state: { name: 'none' } | { name: 'awaited' } | { name: 'passedOver'; until: number } = { name: 'none' };

  /** @param nextStart when the next stretch begins */
  note(nextStart: number): 'awaited' | 'passedOver' {
    this.#state =
      this.#state.name === 'none' ? { name: 'awaited' } : { name: 'passedOver', until: nextStart };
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
