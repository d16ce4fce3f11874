import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import { type QueuedItem, SequenceQueueItem } from '../../utils/queue/SequenceQueueItem';
import { planRefresh } from './planRefresh';

/** Milliseconds between two passes over the queue. */
const QUEUE_LOOP_INTERVAL = 10;

/** Connects what isn't connected and logs in anew everywhere, one step after another. Can be started again and again. */
export class Refresh {
  readonly #queue = new SequenceProcessingQueue();
  /** What must still hold when a step's turn comes. */
  readonly #conditions = new WeakMap<QueuedItem, () => boolean>();
  readonly #onComplete: () => void;
  /** Aborted by a pause: the log-ins that were planned before it rely on a token and a network that may be gone. */
  #round = new AbortController();
  #loop: number | undefined;
  #hasFailed = false;
  #isRepeatedIfFailed = false;

  /** @param onComplete called when no step is left, however they have ended */
  constructor(onComplete: () => void) {
    this.#onComplete = onComplete;
  }

  /** Joins a refresh that is under way: what that has begun goes first, and both end as one. */
  start(): void {
    this.interrupt();
    this.#round = new AbortController();
    const { signal } = this.#round;
    const plan = () => signal.aborted || this.#enqueuePlan(signal);
    if (this.#queue.empty()) plan();
    else this.#queue.enqueue([SequenceQueueItem.fromSynchronous(plan)]);

    if (this.#queue.empty()) this.#complete();
    else this.#run();
  }

  /** For a network that returns in the middle of a refresh: what has failed without it may succeed now. */
  repeatIfFailed(): void {
    this.#isRepeatedIfFailed = true;
  }

  /** No further step begins until the next start. */
  interrupt(): void {
    this.#round.abort();
    clearInterval(this.#loop);
  }

  /** Gives up, and tells nobody. */
  stop(): void {
    this.interrupt();
    this.#queue.cleanup();
  }

  #enqueuePlan(round: AbortSignal): void {
    for (const { step, isWanted } of planRefresh(round)) {
      this.#conditions.set(step, isWanted);
      this.#queue.enqueue([step]);
    }
  }

  #run(): void {
    this.#queue.addListener(this.#listener);
    this.#loop = window.setInterval(this.#queue.loop, QUEUE_LOOP_INTERVAL);
  }

  readonly #listener = {
    onBefore: (step: QueuedItem) => {
      step.shouldExecute &&= this.#conditions.get(step)?.() ?? true;
    },
    onComplete: ({ failed }: QueuedItem) => {
      this.#hasFailed ||= failed;
    },
    onQueueComplete: () => this.#complete(),
  };

  #complete(): void {
    const isRepeated = this.#hasFailed && this.#isRepeatedIfFailed;
    this.#hasFailed = this.#isRepeatedIfFailed = false;
    this.stop();
    if (isRepeated) this.start();
    else this.#onComplete();
  }
}
