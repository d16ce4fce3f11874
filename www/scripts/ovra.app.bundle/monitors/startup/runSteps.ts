import type * as KZWEB2 from '../../../api-v2';
import APIFetchStore, { type APIFetchStates } from '../../stores/APIFetchStore';
import type { SequenceProcessingQueue } from '../../utils/SequenceProcessingQueue';

/**
 * Keeps a queue going whose steps make calls about one web service or recorder, until the returned function is
 * called.
 *
 * @param onCalls is told how far the calls have come, before the queue goes on
 */
export function runSteps(
  queue: SequenceProcessingQueue,
  source: KZWEB2.Service | KZWEB2.Server,
  onCalls?: (calls: APIFetchStates | undefined) => void,
): () => void {
  let calls = APIFetchStore.getAPIFetchStates(source);
  const unsubscribe = APIFetchStore.listen(() => {
    const latest = APIFetchStore.getAPIFetchStates(source);
    if (latest === calls) return; // the news is about somebody else
    calls = latest;
    onCalls?.(calls);
    setTimeout(queue.loop); // not before every store has heard of it
  });

  // A call that takes too long changes no store: without a look of its own, the queue would wait for ever.
  let lookAfterTimeout: ReturnType<typeof setTimeout> | undefined;
  queue.addListener({
    onExecute({ timeout }) {
      clearTimeout(lookAfterTimeout);
      if (timeout > 0) lookAfterTimeout = setTimeout(queue.loop, timeout + 1);
    },
  });
  queue.loop();

  return () => {
    unsubscribe();
    clearTimeout(lookAfterTimeout);
    queue.cleanup();
  };
}
