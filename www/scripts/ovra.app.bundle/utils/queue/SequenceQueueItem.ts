/** Covers a call to a web service that answers slowly. */
export const DEFAULT_ACTION_TIMEOUT = 9000;

/** The deferred form, which every flux action has, is called where there is one: a dispatch may be running. */
type Operation<Params extends readonly unknown[]> = {
  (this: SequenceQueueItem<Params>, ...params: Params): unknown;
  defer?(...params: Params): unknown;
};

export type SequenceQueueItemCallbacks<Params extends readonly unknown[]> = {
  /** Last word before the start: clears `shouldExecute` to have the item skipped. */
  onBefore?(item: SequenceQueueItem<Params>): void;
  /** Asked while the operation runs: sets `complete` when it has ended, and `failed` when it went wrong. */
  onProgress?(item: SequenceQueueItem<Params>): void;
  onComplete?(item: SequenceQueueItem<Params>): void;
  /** The highest goes first. Asked on every pass, so it must be cheap. */
  priority?(item: SequenceQueueItem<Params>): number;
};

/** An item whatever its operation takes, as the queue and its listeners see it. */
export type QueuedItem = Omit<SequenceQueueItem<readonly unknown[]>, 'action' | 'callbacks'>;

/** One step of a `SequenceProcessingQueue`: starts an operation, and knows when it has ended. */
export class SequenceQueueItem<Params extends readonly unknown[]> {
  shouldExecute = true;
  executing = false;
  complete = false;
  failed = false;
  timeoutId: ReturnType<typeof setTimeout> | undefined;
  #isReported = false;

  /**
   * @param description what the step does, translated, for display; may be empty
   * @param timeout milliseconds after which the step counts as failed; 0 for never
   */
  constructor(
    readonly action: Operation<Params>,
    public params: Params,
    readonly description: string,
    readonly callbacks: SequenceQueueItemCallbacks<Params> = {},
    readonly timeout = DEFAULT_ACTION_TIMEOUT,
  ) {}

  /** An item for a function that is done when it returns. */
  static fromSynchronous(action: () => unknown): SequenceQueueItem<readonly unknown[]>;
  static fromSynchronous<Params extends readonly unknown[]>(
    action: (...params: Params) => unknown,
    params: Params,
  ): SequenceQueueItem<Params>;
  static fromSynchronous(
    action: (...params: readonly unknown[]) => unknown,
    params: readonly unknown[] = [],
  ) {
    return new SequenceQueueItem(action, params, '', {
      onProgress(item) {
        item.complete = true;
      },
    });
  }

  execute(): void {
    if (!this.shouldExecute) return;
    this.executing = true;
    this.complete = this.failed = this.#isReported = false;
    // Before the operation, which may throw: the item must end even so.
    this.clearTimeout();
    if (this.timeout > 0) this.timeoutId = setTimeout(() => this.onTimeout(), this.timeout);
    if (this.action.defer) this.action.defer(...this.params);
    else this.action(...this.params);
  }

  onTimeout(): void {
    this.onProgress();
    if (this.complete) return; // it has ended in time, and no pass of a busy page has seen it yet
    this.complete = true;
    this.failed = true;
    this.executing = false;
    this.onComplete();
  }

  clearTimeout(): void {
    clearTimeout(this.timeoutId);
    this.timeoutId = undefined;
  }

  priority(): number {
    return this.callbacks.priority?.(this) ?? 0;
  }

  onBefore(): void {
    this.callbacks.onBefore?.(this);
  }

  onProgress(): void {
    this.callbacks.onProgress?.(this);
    if (!this.complete) return;
    this.clearTimeout();
    this.executing = false;
  }

  /** Reports once for each start: a time-out does so at once, long before the queue removes the item. */
  onComplete(): void {
    if (this.#isReported) return;
    this.#isReported = true;
    this.callbacks.onComplete?.(this);
  }
}
