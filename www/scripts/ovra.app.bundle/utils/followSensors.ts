import type { LinkState } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';
import { getListingState } from '../actions/listings';
import SecurityIntegrationsActions, { sensorsOf } from '../actions/SecurityIntegrationsActions';
import { followStores } from '../libs/followStores';
import APIFetchStore from '../stores/APIFetchStore';
import { APIFetchState } from '../types/APIFetchState';
import { repeat } from './repeat';

type Device = KZWEB2.SecurityIntegrationsDevice;

/**
 * Asks a device again for sensors that it has failed to tell, or tells no longer, until the returned function is called.
 * Nobody else does while none of them is shown.
 */
export function followSensors(device: Device): () => void {
  const repetition = repeat(
    device.server,
    () => getSensorsState(device),
    () => SecurityIntegrationsActions.fetchSensors.defer(device),
  );
  const unsubscribe = followStores(() => repetition.follow());
  return () => {
    unsubscribe();
    repetition.stop();
  };
}

function getSensorsState(device: Device): LinkState {
  switch (APIFetchStore.getAPIFetchState(device, SecurityIntegrationsActions.fetchSensors)) {
    case APIFetchState.success:
      return getListingState(device.server, sensorsOf(device));
    case APIFetchState.error:
      return 'failed';
    default:
      return 'asking'; // as soon as a device is listed
  }
}
