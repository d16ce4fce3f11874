import type { Repetition } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import { unlessOutdated } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { isBrowser } from '../../libs/device/device';
import APIFetchStore, { type CallReference } from '../../stores/APIFetchStore';
import { stateContainer } from '../../stores/container';
import { setWebServiceName } from '../../stores/container/service';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState, type APIFetchStateType } from '../../types/APIFetchState';
import { repeat } from '../../utils/repeat';

const { fetchAddresses, fetchExternalAuthType, fetchFCMCapability } = ServiceActions;

/** What a web service must be able to do before it can say something about itself. */
const FEATURES = new Map<CallReference, string>([
  [fetchAddresses, 'KZWEB2.Service.getAddresses'],
  [fetchFCMCapability, 'KZWEB2.Service.getCapabilites'],
]);

/** Has a web service say what it is by now: an update may have made another version of it. Until then, all that is known holds. */
export function askForDescription(service: KZWEB2.Service): void {
  for (const ask of [fetchAddresses, fetchFCMCapability]) ask(service);
}

/**
 * Asks a web service for its name where the user knows it by its address alone, as after another one was entered. In a browser
 * none is, and other windows would connect anew for it.
 */
export function askForName(service: KZWEB2.Service): void {
  const known = stateContainer.getState().service.services.find(({ slug }) => slug === service.slug);
  if (isBrowser() || known?.name !== '') return;
  service.friendlyName(
    unlessOutdated(service, ({ success }, name) => {
      if (success && name) stateContainer.dispatch(setWebServiceName(service, name));
    }),
  );
}

/**
 * Has a web service asked again for what it has failed to say of itself. Its recorders may be listed all the same, and some never
 * say it: so that alone is no reason to connect anew.
 *
 * @param isOpen whether it can be asked
 */
export function repeatDescription(service: KZWEB2.Service, isOpen: () => boolean): Repetition {
  const getCalls = (state: APIFetchStateType) =>
    [fetchAddresses, fetchExternalAuthType, fetchFCMCapability]
      .filter((call) => APIFetchStore.getAPIFetchState(service, call) === state)
      .filter((call) => ServiceStore.apiMethodSupported(service, FEATURES.get(call) ?? ''));
  const getState = () => {
    if (!isOpen()) return 'notAsked';
    if (getCalls(APIFetchState.started).length > 0) return 'asking';
    return getCalls(APIFetchState.error).length > 0 ? 'failed' : 'known';
  };
  return repeat(service, getState, () => {
    for (const ask of getCalls(APIFetchState.error)) ask(service);
  });
}
