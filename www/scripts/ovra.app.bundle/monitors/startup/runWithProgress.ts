import StartupActions from '../../actions/StartupActions';
import { runLater } from '../../libs/flux/runLater';
import APIFetchStore from '../../stores/APIFetchStore';
import StartupStore from '../../stores/StartupStore';
import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import type { QueuedItem } from '../../utils/queue/SequenceQueueItem';

/** Milliseconds after which the first page waits for the very last step. Few start-ups should take that long. */
export const DISMISS_THRESHOLD = 30_000;

/** Milliseconds between two looks at what announces no end of its own, such as a step that has timed out. */
const QUEUE_LOOP_INTERVAL = 10;

/**
 * Runs steps one after another and tells the splash screen how far they are, until the returned function is called.
 *
 * @param isFirst whether nobody was connected before, whose log-outs would have to go first
 */
export function runWithProgress(
  steps: readonly QueuedItem[],
  onDone: () => void,
  isFirst: boolean,
): () => void {
  // Steps that an earlier run has left undone are counted already. The last one of all is the completion itself.
  const undone = StartupStore.getTotalSteps() - StartupStore.getCurrentStep() - 1;
  StartupActions.addSteps(steps.length - undone);

  const queue = new SequenceProcessingQueue();
  const goOn = () => runLater(queue.loop);
  const unsubscribe = APIFetchStore.listen(goOn);
  const splashTimeout = setTimeout(() => StartupActions.dismissSplashScreen(), DISMISS_THRESHOLD);
  const stop = () => {
    unsubscribe();
    clearTimeout(splashTimeout);
    queue.cleanup();
  };
  const finish = () => {
    stop();
    onDone();
  };

  queue.addListener({
    onBefore({ shouldExecute }) {
      if (!shouldExecute) StartupActions.incrementCurrentStep(); // left out, so it never completes
    },
    onExecute({ description }) {
      if (description) StartupActions.updateDescription(description);
      goOn(); // a step that makes no call is done already
    },
    onComplete: () => StartupActions.incrementCurrentStep(),
    onQueueComplete: finish,
  });
  queue.enqueue(steps);
  queue.init(QUEUE_LOOP_INTERVAL);
  if (queue.empty()) finish();
  else if (isFirst)
    queue.loop(); // the first request travels while the splash screen is drawn
  else goOn();

  return stop;
}
