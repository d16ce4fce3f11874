import { pauseAfter, sleep } from '@brinmoor/renderer/parts';

/** One attempt is under way; or the last one has failed, and the next one is still to come. */
type Stage = 'trying' | 'pausing';

/** Attempts at the same thing, one after the other, until one of them lasts. Each pause between them is longer. */
export class Attempts {
  #present: { readonly stage: Stage; readonly end: AbortController } | undefined;
  #pauses = 0;

  /** Nothing before the first attempt, and after the end. */
  get stage(): Stage | undefined {
    return this.#present?.stage;
  }

  /** @param attempt rejects when it has failed. Its signal aborts as soon as nobody wants it any more. */
  begin(attempt: (signal: AbortSignal) => Promise<void>, onFailure: () => void): void {
    const signal = this.#enter('trying');
    attempt(signal).catch(() => signal.aborted || onFailure());
  }

  /** @param next comes after the pause */
  pause(next: () => void): void {
    const signal = this.#enter('pausing');
    sleep(pauseAfter(this.#pauses++), signal).then(next, () => {}); // somebody else was quicker, or nobody waits any more
  }

  end(): void {
    this.#present?.end.abort();
    this.#present = undefined;
  }

  /** The next pause is the shortest one again. */
  forgetFailures(): void {
    this.#pauses = 0;
  }

  #enter(stage: Stage): AbortSignal {
    this.end();
    const end = new AbortController();
    this.#present = { stage, end };
    return end.signal;
  }
}
