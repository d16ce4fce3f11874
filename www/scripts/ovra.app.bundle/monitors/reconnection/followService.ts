import type * as KZWEB2 from '../../../api-v2';
import { watchUse } from '../../actions/outdatedCalls';
import ServiceActions, { MIN_SUPPORTED_VERISON } from '../../actions/ServiceActions';
import { readServiceVersion } from '../../libs/connection/readServiceVersion';
import { selectLikelyAddress } from '../../libs/connection/selectAddress';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { isCutOff } from '../../stores/aggregators/Service';
import ServiceStore from '../../stores/ServiceStore';
import type { AddressCandidate } from '../../types/AddressCandidate';
import { AddressType } from '../../types/AddressType';
import { explainSilence } from '../../utils/steps/addressInitItems';
import { alertAbout } from '../../utils/steps/createInitStep';

/**
 * Asks a web service for its version at the address in use. When that is silent, as outside the building's Wi-Fi, the
 * web service moves to whichever of its addresses answers first, or counts as cut off. Gives whether it was reached.
 *
 * @param signal aborted when the outcome says nothing any more, as after a pause
 */
export async function followService(service: KZWEB2.Service, signal: AbortSignal): Promise<boolean> {
  const isStillInUse = watchUse(service);
  const isOver = () => signal.aborted || !isStillInUse();

  const inUse = await selectLikelyAddress([getAddressInUse(service)]);
  if (isOver()) return false;
  const found = inUse ?? (await selectLikelyAddress(getLikelyAddresses(service)));
  if (isOver()) return false;

  if (found && !inUse)
    ServiceActions.performLikelyAddressSelectionSuccess(service, found.address, found.type);
  if (isCutOff(service) !== !found) {
    ServiceActions.setCutOff(service, !found);
    if (!found) alertAbout(service, explainSilence(service), ServiceActions.performLikelyAddressSelection);
  }
  return found !== null;
}

/** Whether a web service that was silent can be worked with now. Changes nothing. */
export async function answersAnywhere(service: KZWEB2.Service): Promise<boolean> {
  const found = await selectLikelyAddress([getAddressInUse(service), ...getLikelyAddresses(service)]);
  const versions = found && (await readServiceVersion(found.address));
  return versions?.currentVersion.lessThan(MIN_SUPPORTED_VERISON) === false;
}

const getAddressInUse = (service: KZWEB2.Service): AddressCandidate => ({
  address: service.url(),
  type: ServiceStore.getAddressType(service) ?? AddressType.external,
});

/** None in a desktop browser, which stays at the address that its page has come from. */
const getLikelyAddresses = (service: KZWEB2.Service) =>
  (!DeviceUtils.isBrowser() && ServiceStore.getLikelyAddressList(service).list) || [];
