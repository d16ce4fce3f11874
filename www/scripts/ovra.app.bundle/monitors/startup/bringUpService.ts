import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import APIFetchStore from '../../stores/APIFetchStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { SequenceProcessingQueue } from '../../utils/SequenceProcessingQueue';
import { chooseBestAddress } from '../../utils/ServiceInitItems';
import { createServiceSteps } from './createServiceSteps';
import { runSteps } from './runSteps';

/**
 * Brings up a web service, unless that is done or under way. The returned function ends that, and the log-in to the
 * web service itself.
 */
export function bringUpService(service: KZWEB2.Service): () => void {
  const queue = new SequenceProcessingQueue();
  if (needsSteps(service)) queue.enqueue(createServiceSteps(service, chooseBestAddress));
  const stop = runSteps(queue, service);

  return () => {
    stop();
    if (ServiceStore.getAuthState(service)?.loggedIn) ServiceActions.performExternalAuthLogout.defer(service);
  };
}

/** The start of the application may have come this far already. */
function needsSteps(service: KZWEB2.Service): boolean {
  const { started, success } = APIFetchState;
  const state = APIFetchStore.getAPIFetchState(service, ServiceActions.fetchExternalAuthType);
  return state !== started && state !== success && ServerStore.checkMinServerEnabled(service.slug);
}
