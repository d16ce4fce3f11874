import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import APIFetchStore, { type CallReference } from '../../stores/APIFetchStore';
import ServiceStore from '../../stores/ServiceStore';
import { APIFetchState } from '../../types/APIFetchState';
import { createInitStep } from '../../utils/steps/createInitStep';

const { fetchVersion, fetchAddresses, fetchExternalAuthType, fetchFCMCapability } = ServiceActions;

/** What a web service must be able to do before it can say something about itself. */
const FEATURES = new Map<CallReference, string>([
  [fetchAddresses, 'KZWEB2.Service.getAddresses'],
  [fetchFCMCapability, 'KZWEB2.Service.getCapabilites'],
]);

/** Has a web service say what it is by now: an update may have made another version of it. Until then, all that is known holds. */
export function askForDescription(service: KZWEB2.Service): void {
  for (const ask of [fetchVersion, fetchAddresses, fetchFCMCapability]) ask(service);
}

/** Its recorders may be listed although it has failed to say more of itself. */
export const createMissingSteps = (service: KZWEB2.Service) =>
  [fetchVersion, fetchAddresses, fetchExternalAuthType, fetchFCMCapability]
    .filter((call) => APIFetchStore.getAPIFetchState(service, call) === APIFetchState.error)
    .filter((call) => ServiceStore.apiMethodSupported(service, FEATURES.get(call) ?? ''))
    .map((call) => createInitStep(service, call, [service]));
