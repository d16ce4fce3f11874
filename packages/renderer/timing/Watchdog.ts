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

  /** @param ahead milliseconds by which its patience lasts longer, unless it is fed again */
  feed(ahead = 0): void {
    this.#fedAt = performance.now() + ahead;
    if (this.#timer === undefined && !this.#signal.aborted) this.#check();
  }

  #check(): void {
    const left = this.#fedAt + this.#patience - performance.now();
    const pause = Math.ceil(Math.min(left, this.#patience));
    this.#timer = left > 0 ? window.setTimeout(() => this.#check(), pause) : undefined;
    if (left <= 0) this.#bark();
  }
}
