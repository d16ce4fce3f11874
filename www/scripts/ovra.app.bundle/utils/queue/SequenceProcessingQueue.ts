import { Logger } from '../../libs/Logger';
import type { QueuedItem } from './SequenceQueueItem';

const logger = Logger.getLogger('SequenceProcessingQueue');

/** What listeners are told, with the name of the queue concerned: none for the deferred queue. */
type Events = {
  onBefore: [item: QueuedItem, queueName?: string];
  onExecute: [item: QueuedItem, queueName?: string];
  onComplete: [item: QueuedItem, queueName?: string];
  /** A pass has emptied the queue. */
  onQueueComplete: [queueName?: string];
};

export type SequenceProcessingQueueListener = { [Event in keyof Events]?: (...args: Events[Event]) => void };

/**
 * Runs steps one after another. Named queues advance side by side; the deferred queue waits until they are empty.
 * The owner makes the passes, by `init` with an interval or by calling `loop`, and ends with `cleanup`.
 */
export class SequenceProcessingQueue {
  queueMap = new Map<string, QueuedItem[]>();
  deferredQueue: QueuedItem[] = [];
  loopInterval: ReturnType<typeof setInterval> | undefined;
  loopExecuting = false;
  /** Replaced on every change, never altered: whoever walks the list keeps the one it began with. */
  actionListeners: readonly SequenceProcessingQueueListener[] = [];

  /** @param queueName the deferred queue when it is not given */
  enqueue(items: readonly QueuedItem[], queueName?: string): void {
    const queue = this.#getQueue(queueName);
    if (queue) queue.push(...items);
    else if (queueName !== undefined) this.queueMap.set(queueName, [...items]);
  }

  queueEmpty(queueName?: string): boolean {
    return !this.#getQueue(queueName)?.length;
  }

  empty(): boolean {
    return this.queueEmpty() && [...this.queueMap.keys()].every((name) => this.queueEmpty(name));
  }

  addListener(listener: SequenceProcessingQueueListener): void {
    if (!this.actionListeners.includes(listener)) this.actionListeners = [...this.actionListeners, listener];
  }

  removeListener(listener: SequenceProcessingQueueListener): void {
    this.actionListeners = this.actionListeners.filter((registered) => registered !== listener);
  }

  /** @param interval milliseconds between two passes; without it the owner calls `loop` */
  init(interval?: number): void {
    if (interval === undefined) return;
    clearInterval(this.loopInterval);
    this.loopInterval = setInterval(this.loop, interval);
  }

  /** Forgets everything. Operations that have begun go on; the queue can be used again. */
  cleanup(): void {
    clearInterval(this.loopInterval);
    this.loopInterval = undefined;
    const queues = [...this.queueMap.values(), this.deferredQueue];
    this.queueMap = new Map();
    this.deferredQueue = [];
    this.actionListeners = [];
    for (const queue of queues) {
      for (const item of queue) item.clearTimeout();
      queue.length = 0; // a pass that is walking it finds nothing more to do
    }
  }

  /** Makes one pass over all queues. Not during a dispatch whose outcome the items are to see. */
  readonly loop = (): void => {
    if (this.loopExecuting) {
      logger.error('SequenceProcesssingQueue.loop called while the loop was executing');
      return;
    }
    this.#pass(() => this._processQueues());
  };

  #pass(process: () => void): void {
    this.loopExecuting = true;
    try {
      process();
    } finally {
      this.loopExecuting = false;
    }
  }

  private _processQueues(): void {
    const { queueMap } = this;
    for (const name of queueMap.keys()) {
      this._processQueue(name);
      if (this.queueMap !== queueMap) return; // cleaned up
    }
    if ([...queueMap.keys()].every((name) => this.queueEmpty(name))) this._processQueue();
  }

  private _processQueue(name?: string): void {
    const queue = this.#getQueue(name);
    if (!queue?.length) return;
    // Any callback may clean up, and even fill the queue anew: what is new is no concern of this pass.
    const isOver = () => this.#getQueue(name) !== queue;
    const notify = (event: 'onBefore' | 'onExecute' | 'onComplete', item: QueuedItem) => {
      if (!isOver()) this._notifyListeners(event, item, name);
    };

    queue.sort((one, other) => other.priority() - one.priority());
    // Also those that a higher priority has displaced: nobody may call for another pass when their turn has come.
    for (const item of queue) if (item.executing) item.onProgress();

    for (let head = queue[0]; head && !head.executing; head = queue[0]) {
      // Not only the head that has just ended: one that a higher priority displaced may have timed out since.
      if (head.complete) {
        queue.shift();
        head.onComplete();
        notify('onComplete', head);
        continue;
      }

      head.onBefore();
      notify('onBefore', head);
      if (isOver()) return;
      if (head.shouldExecute) {
        head.execute();
        notify('onExecute', head);
        if (head.complete) setTimeout(() => isOver() || this.#pass(() => this._processQueue(name)));
      } else {
        queue.shift();
      }
    }

    if (queue.length === 0 && !isOver()) this._notifyListeners('onQueueComplete', name);
  }

  private _notifyListeners<Event extends keyof Events>(event: Event, ...args: Events[Event]): void {
    for (const listener of this.actionListeners) listener[event]?.(...args);
  }

  /** Every queue is a new list after a clean-up, so that a pass can tell that it is over. */
  #getQueue(name?: string): QueuedItem[] | undefined {
    return name === undefined ? this.deferredQueue : this.queueMap.get(name);
  }
}
