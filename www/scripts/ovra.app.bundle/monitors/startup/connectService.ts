import { noop } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { watchUse } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { getServiceStatus, hasListedServers } from '../../stores/aggregators/Service';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import { SequenceQueueItem } from '../../utils/queue/SequenceQueueItem';
import { reconnect } from '../../utils/steps/ServiceInitItems';
import { type AddressStep, createServiceSteps } from './createServiceSteps';
import { runSteps } from './runSteps';

type Attempt = { onListed: () => void; end: () => void };

const attempts = new Map<KZWEB2.Service, Attempt>();

export const isBeingConnected = (service: KZWEB2.Service): boolean => attempts.has(service);

/**
 * Tries to bring up a web service, as far as its list of recorders. There is one attempt at a time: who asks for
 * another one joins it. It ends when the web service is edited, or taken out of use.
 *
 * @param onListed called when the recorders are listed; the latest takes the place of those before
 */
export function connectService(
  service: KZWEB2.Service,
  addressStep: AddressStep,
  onListed: () => void = noop,
): void {
  const running = attempts.get(service);
  if (running) {
    if (onListed !== noop) running.onListed = onListed;
    return;
  }

  const queue = new SequenceProcessingQueue();
  // Most steps would be left out for what failed last time.
  const forgetFailures = SequenceQueueItem.fromSynchronous(() => ServiceActions.forgetCalls(service));
  queue.enqueue([forgetFailures, ...createServiceSteps(service, addressStep)]);

  const isStillInUse = watchUse(service);
  const stop = runSteps(queue, service, () => isStillInUse() || attempt.end());
  const listening = new AbortController();
  const attempt: Attempt = {
    onListed,
    end() {
      attempts.delete(service);
      listening.abort();
      stop();
    },
  };
  attempts.set(service, attempt);

  // A pause or a dead spot may yet make the attempt fail, which the refresh that follows them takes for a sound one.
  let isInDoubt = false;
  const doubt = () => {
    isInDoubt = true;
  };
  window.addEventListener('online', doubt, { signal: listening.signal });
  document.addEventListener('resume', doubt, { signal: listening.signal });

  queue.addListener({
    onQueueComplete() {
      attempt.end();
      const hasFailed = getServiceStatus(service) === ServiceConnectionState.error;
      if (hasListedServers(service)) attempt.onListed();
      else if (hasFailed && isInDoubt) connectService(service, reconnect, attempt.onListed);
    },
  });
}

/** Gives up the attempt that is under way, if any. */
export const stopConnecting = (service: KZWEB2.Service): void => attempts.get(service)?.end();
