import { runLater } from '../../libs/flux/runLater';
import APIFetchStore from '../../stores/APIFetchStore';
import { type Peer, withOwner } from '../../types/Peer';
import type { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import { reportProgress } from './reportProgress';

/**
 * Keeps a queue going whose steps make calls about one web service, or a recorder and its web service, until the
 * returned function is called.
 *
 * @param onCalls hears when a call has begun or ended, before the queue goes on
 */
export function runSteps(queue: SequenceProcessingQueue, peer: Peer, onCalls?: () => void): () => void {
  const keys = withOwner(peer).map((each) => APIFetchStore.getSourceKey(each) ?? '');
  let before = APIFetchStore.getState();
  const unsubscribe = APIFetchStore.listen((states) => {
    if (keys.every((key) => states[key] === before[key])) return; // hundreds of queues hear of every call
    before = states;
    onCalls?.();
    runLater(queue.loop); // not before every store has heard of it
  });

  // A call that takes too long changes no store: without a look of its own, the queue would wait for ever.
  let lookAfterTimeout: ReturnType<typeof setTimeout> | undefined;
  queue.addListener({
    onExecute({ timeout }) {
      clearTimeout(lookAfterTimeout);
      if (timeout > 0) lookAfterTimeout = setTimeout(queue.loop, timeout + 1);
    },
    onQueueComplete: () => clearTimeout(lookAfterTimeout),
  });
  reportProgress(queue, peer);
  // Neither at once nor by a timer: both may overtake the log-out of who was connected before.
  runLater(queue.loop);

  return () => {
    unsubscribe();
    clearTimeout(lookAfterTimeout);
    queue.cleanup();
  };
}
