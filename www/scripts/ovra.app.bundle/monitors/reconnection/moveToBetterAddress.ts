import type * as KZWEB2 from '../../../api-v2';
import { watchUse } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { findWebService, type Place } from '../../libs/connection/findWebService';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import ServiceStore from '../../stores/ServiceStore';
import { AddressType } from '../../types/AddressType';

/**
 * Moves a web service that is reached from outside to a better address, if it answers there: who comes home would else stay on
 * the relay, with its slow video. Until then, nothing changes.
 *
 * @param signal aborted when the network may be another one again
 */
export async function moveToBetterAddress(service: KZWEB2.Service, signal: AbortSignal): Promise<void> {
  const inUse = service.url();
  const isStillInUse = watchUse(service);
  const { known } = ServiceStore.getSoughtService(service);
  const better = getBetterAddresses(service);
  if (!known || better.length === 0) return; // many networks use the same internal addresses
  const found = await findWebService({ first: better, known }, signal);
  if (found.state === 'found' && !signal.aborted && isStillInUse() && service.url() === inUse)
    ServiceActions.performAddressSelectionSuccess(service, found);
}

/** None where it is reached in its own network, or in a desktop browser, which stays at the address of its page. */
function getBetterAddresses(service: KZWEB2.Service): Place {
  const list = ServiceStore.getAddressList(service);
  const place = list.findIndex(({ address }) => address === service.url());
  if (DeviceUtils.isBrowser() || list[place]?.type === AddressType.internal) return [];
  return place < 0 ? list : list.slice(0, place);
}
