import type * as KZWEB2 from '../../../api-v2';
import { watchUse } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { isHttpsOnly } from '../../libs/connection/enteredAddress';
import APIFetchStore from '../../stores/APIFetchStore';
import ServiceStore from '../../stores/ServiceStore';
import type { AddressList } from '../../types/AddressCandidate';
import { APIFetchState } from '../../types/APIFetchState';
import { createInitStep } from './createInitStep';

/** Milliseconds: two tries of five seconds each, and a little more. */
const PROTOCOL_TIMEOUT = 11_000;

/** Milliseconds that the choice of an address may take beyond the tries themselves. */
const CHOICE_TIME = 1000;

export const determineProtocol = (service: KZWEB2.Service) =>
  createInitStep(
    service,
    ServiceActions.performProtocolSelection,
    [service, ServiceStore.getEnteredUrl(service)],
    {
      description: KZ._('{0} - Determining Protocol'),
      timeout: PROTOCOL_TIMEOUT,
      isWanted: watchUse(service),
      // Where the web service has named other addresses, they are tried before the user is told.
      explain: () =>
        ServiceStore.getLikelyAddressList(service).list?.length ? undefined : explainSilence(service),
    },
  );

/** For the start of the application: whichever address answers first. */
export const chooseLikelyAddress = (service: KZWEB2.Service) =>
  tryAddresses(
    service,
    ServiceActions.performLikelyAddressSelection,
    ServiceStore.getLikelyAddressList,
    KZ._('{0} - Choosing Most Likely Network Address'),
  );

/** For a web service that is brought up while the application runs. */
export const chooseBestAddress = (service: KZWEB2.Service) =>
  tryAddresses(service, ServiceActions.performBestAddressSelection, ServiceStore.getBestAddressList);

type AddressSelection =
  typeof ServiceActions.performLikelyAddressSelection | typeof ServiceActions.performBestAddressSelection;

function tryAddresses(
  service: KZWEB2.Service,
  selection: AddressSelection,
  getAddressList: (service: KZWEB2.Service) => AddressList,
  description?: string,
) {
  const { list = [], timeout = 0 } = getAddressList(service);
  const isStillInUse = watchUse(service); // a new address may rule out what the list holds
  return createInitStep(service, selection, [{ service, addresses: list }], {
    description,
    timeout: timeout + CHOICE_TIME,
    isWanted: () => list.length > 0 && isStillInUse(),
    explain: () => (isUnreachable(service) ? explainSilence(service) : undefined),
  });
}

/** A web view doesn't tell a certificate that it has refused from silence. */
export const explainSilence = (service: KZWEB2.Service) =>
  isHttpsOnly(ServiceStore.getEnteredUrl(service))
    ? KZ._(
        'Unable to connect to the web service. It may be out of reach, or this device may not trust its certificate.',
      )
    : KZ._('Unable to connect to the web service.');

/** Whether nothing has answered so far. A web service that is too old counts as unreachable as well. */
export const isUnreachable = (service: KZWEB2.Service) =>
  APIFetchStore.getAPIFetchState(service, ServiceActions.performProtocolSelection) === APIFetchState.error;
