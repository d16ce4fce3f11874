import { steadyNow } from '@brinmoor/chain';
import type { Outcome } from './outcome';

/** Milliseconds in which a recorder has stored what it has taken. Until then it lists what was there before. */
const STORING_TIME = 1000;

/** `sending` until it has ended in one of the others. An unanswered order may have been carried out. */
type OrderState = 'sending' | Outcome;

/** A change that was sent to a recorder. Whoever shows what it is about goes by it until a list tells of it. */
export class Order<Sent = unknown> {
  #state: OrderState = 'sending';
  #endedAt = 0;
  readonly #onConfirmed: (() => void)[] = [];

  /** @param sent what the recorder is to hold */
  constructor(readonly sent: Sent) {}

  get state(): OrderState {
    return this.#state;
  }

  end(outcome: Outcome): void {
    this.#state = outcome;
    this.#endedAt = steadyNow();
    if (outcome === 'confirmed') for (const tell of this.#onConfirmed) tell();
  }

  /** Resolves once the next list tells whether it was carried out. */
  async untilStored(): Promise<void> {
    const passed = steadyNow() - this.#endedAt;
    if (passed < STORING_TIME) await new Promise((resolve) => setTimeout(resolve, STORING_TIME - passed));
  }

  whenConfirmed(tell: () => void): void {
    this.#onConfirmed.push(tell);
  }
}
