/** Barks once when it has not been fed for some time. Feeding sets no timer, so every frame may do it. */
export class Watchdog {
  readonly #patience: number;
  readonly #bark: () => void;
  readonly #signal: AbortSignal;
  #fedAt = 0;
  #timer: number | undefined;

  /** It watches from now on, until the signal aborts. */
  constructor(patience: number, signal: AbortSignal, bark: () => void) {
    this.#patience = patience;
    this.#bark = bark;
    this.#signal = signal;
    signal.addEventListener('abort', () => clearTimeout(this.#timer));
    this.feed();
  }

  feed(): void {
    this.#fedAt = performance.now();
    if (this.#timer === undefined && !this.#signal.aborted) this.#check();
  }

  #check(): void {
    const left = this.#fedAt + this.#patience - performance.now();
    this.#timer = left > 0 ? window.setTimeout(() => this.#check(), Math.ceil(left)) : undefined;
    if (left <= 0) this.#bark();
  }
}
