import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import { runLater } from '../../libs/flux/runLater';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import { SequenceQueueItem } from '../../utils/queue/SequenceQueueItem';
import { chooseBestAddress, reconnect } from '../../utils/steps/ServiceInitItems';
import { type AddressStep, createServiceSteps } from './createServiceSteps';
import { runSteps } from './runSteps';

/**
 * Brings up a web service, unless that is done or under way, and tries again when the network returns. The returned
 * function ends that, and the log-in to the web service itself.
 */
export function bringUpService(service: KZWEB2.Service): () => void {
  const queue = new SequenceProcessingQueue();
  const stop = runSteps(queue, service);
  const connect = (addressStep: AddressStep) => {
    if (!ServerStore.checkMinServerEnabled(service.slug)) return;
    // Most steps would be left out for what failed last time.
    const forgetFailures = SequenceQueueItem.fromSynchronous(() => ServiceActions.forgetCalls(service));
    queue.enqueue([forgetFailures, ...createServiceSteps(service, addressStep)]);
    runLater(queue.loop);
  };
  if (!hasBeenReached(service)) connect(chooseBestAddress);

  // A pause or a dead spot may yet make an attempt fail, which the refresh that follows them takes for a sound one.
  let isInDoubt = false;
  queue.addListener({
    onQueueComplete() {
      if (isInDoubt && getServiceStatus(service) === ServiceConnectionState.error) connect(reconnect);
      isInDoubt = false;
    },
  });
  const onOnline = () => {
    if (!queue.empty()) isInDoubt = true;
    else if (hasFoundNoWay(service)) connect(reconnect);
  };
  const onResume = () => {
    isInDoubt = !queue.empty();
  };
  const listening = new AbortController();
  window.addEventListener('online', onOnline, { signal: listening.signal });
  document.addEventListener('resume', onResume, { signal: listening.signal });

  return () => {
    listening.abort();
    stop();
    if (ServiceStore.getAuthState(service)?.loggedIn) ServiceActions.performExternalAuthLogout.defer(service);
  };
}

/** The start of the application may have come this far already. */
function hasBeenReached(service: KZWEB2.Service): boolean {
  const state = APIFetchStore.getAPIFetchState(service, ServiceActions.fetchExternalAuthType);
  return state === APIFetchState.started || state === APIFetchState.success;
}

/** Whether it is the network that was at fault, and not the web service. */
const hasFoundNoWay = (service: KZWEB2.Service) =>
  [
    ServiceActions.performProtocolSelection,
    ServiceActions.performBestAddressSelection,
    ServiceActions.performLikelyAddressSelection,
  ].some((call) => APIFetchStore.getAPIFetchState(service, call) === APIFetchState.error);
