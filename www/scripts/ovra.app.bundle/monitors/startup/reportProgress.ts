import * as KZWEB2 from '../../../api-v2';
import StartupActions from '../../actions/StartupActions';
import StartupStore from '../../stores/StartupStore';
import type { Peer } from '../../types/Peer';
import type { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';

/** Tells the splash screen what is being done, in a translated text. */
export function describeStart(description: string): void {
  if (!StartupStore.isComplete()) StartupActions.updateDescription(description);
}

/**
 * Tells the splash screen how a queue gets on that brings up a web service or a recorder, by the steps that it holds now. Only the
 * steps of web services count as progress, since the first page is there as soon as a recorder has answered.
 */
export function reportProgress(queue: SequenceProcessingQueue, peer: Peer): void {
  if (StartupStore.isComplete()) return;
  const isService = peer instanceof KZWEB2.Service;
  const count = () => {
    if (isService && !StartupStore.isComplete()) StartupActions.incrementCurrentStep();
  };
  if (isService) StartupActions.addSteps(queue.deferredQueue.length);
  queue.addListener({
    onBefore({ shouldExecute }) {
      if (!shouldExecute) count(); // left out, so it never completes
    },
    onExecute({ description }) {
      if (description) describeStart(description);
    },
    onComplete: count,
  });
}
