import type { LinkState } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import { getListingState } from '../../actions/listings';
import ServiceActions from '../../actions/ServiceActions';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServiceStatus, hasListedServers, isUnavailable } from '../../stores/aggregators/Service';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { isServerKeyForService } from '../../types/StoreUtils';
import { repeat } from '../../utils/repeat';
import { isUnreachable } from '../../utils/steps/addressInitItems';
import { chooseBestAddress, reconnect } from '../../utils/steps/ServiceInitItems';
import { connectService, isBeingConnected, stopConnecting } from './connectService';

/**
 * Brings up a web service, unless that is done or under way, and tries again when the network returns, and again and
 * again where it answers but fails to list its recorders, or one that the live page waits for. The returned function
 * ends that, and the log-in to the web service itself.
 */
export function bringUpService(service: KZWEB2.Service): () => void {
  if (isWanted(service) && !hasBeenReached(service)) connectService(service, chooseBestAddress);

  const onOnline = () => {
    if (!isBeingConnected(service) && hasFoundNoWay(service)) connectService(service, reconnect);
  };
  const listening = new AbortController();
  window.addEventListener('online', onOnline, { signal: listening.signal });

  const repetition = repeat(
    service,
    () => getListState(service),
    () => {
      if (!hasListedServers(service)) return connectService(service, reconnect);
      ServiceActions.lookForServers(service);
      repetition.follow();
    },
  );
  const unsubscribe = APIFetchStore.listen(() => repetition.follow());
  repetition.follow();

  return () => {
    listening.abort();
    unsubscribe();
    repetition.stop();
    stopConnecting(service);
    if (ServiceStore.getAuthState(service)?.loggedIn) ServiceActions.performExternalAuthLogout.defer(service);
  };
}

/**
 * The start leaves a web service alone whose recorders are all switched off. One that has been added, edited or
 * switched on since has a record of its calls, if an empty one, and the user waits for it.
 */
const isWanted = (service: KZWEB2.Service) =>
  ServerStore.checkMinServerEnabled(service.slug) || APIFetchStore.getAPIFetchStates(service) !== undefined;

/** The start of the application may have come this far already. */
function hasBeenReached(service: KZWEB2.Service): boolean {
  const state = APIFetchStore.getAPIFetchState(service, ServiceActions.fetchExternalAuthType);
  return state === APIFetchState.started || state === APIFetchState.success;
}

/** `reconnectWhenNeeded` looks after a silent one, and one that has refused a log-in waits for the user. */
function getListState(service: KZWEB2.Service): LinkState {
  const status = getServiceStatus(service);
  if (status === ServiceConnectionState.connecting) return 'asking';
  if (status === ServiceConnectionState.connected) {
    const state = getListingState(service, ServiceActions.fetchServers);
    return state === 'known' && isListIncomplete(service) ? 'missed' : state;
  }
  const hasFailed =
    status === ServiceConnectionState.error && !isUnreachable(service) && !isUnavailable(service);
  return hasFailed ? 'failed' : 'notAsked';
}

/** Whether a recorder has left the web service that the user has in use, or for whose camera a panel keeps its place. */
const isListIncomplete = (service: KZWEB2.Service) =>
  [...ServerStore.getEnabledKeys(), ...PanelStore.getAwaitedServerKeys()].some(
    (key) => isServerKeyForService(key, service) && !ServerStore.getServerByKey(key),
  );

/** Whether it is the network that was at fault, and not the web service. */
const hasFoundNoWay = (service: KZWEB2.Service) =>
  [
    ServiceActions.performProtocolSelection,
    ServiceActions.performBestAddressSelection,
    ServiceActions.performLikelyAddressSelection,
  ].some((call) => APIFetchStore.getAPIFetchState(service, call) === APIFetchState.error);
