import * as KZWEB2 from '../../../api-v2';
import { watchUse } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { NetworkUtils } from '../../libs/connection/NetworkUtils';
import { selectBestAddress } from '../../libs/connection/selectAddress';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import ServiceStore from '../../stores/ServiceStore';
import type { AddressCandidate } from '../../types/AddressCandidate';
import { AddressType } from '../../types/AddressType';

/**
 * Moves a web service that is reached from outside to a better address, if one answers: who comes home would else stay on the
 * relay, with its slow video. Until then, nothing changes.
 *
 * @param signal aborted when the network may be another one again
 */
export async function moveToBetterAddress(service: KZWEB2.Service, signal: AbortSignal): Promise<void> {
  const inUse = service.url();
  const isStillInUse = watchUse(service);
  const found = await selectBestAddress(getBetterAddresses(service), ({ address }) =>
    leadsTo(service, address),
  );
  if (found && !signal.aborted && isStillInUse() && service.url() === inUse)
    ServiceActions.performBestAddressSelectionSuccess(service, found.address, found.type);
}

/** None where it is reached in its own network, or in a desktop browser, which stays at the address of its page. */
function getBetterAddresses(service: KZWEB2.Service): readonly AddressCandidate[] {
  const { list = [] } = ServiceStore.getBestAddressList(service);
  const place = list.findIndex(({ address }) => address === service.url());
  if (DeviceUtils.isBrowser() || list[place]?.type === AddressType.internal) return [];
  return place < 0 ? list : list.slice(0, place);
}

/**
 * Whether this very web service answers at an address. Many networks use the same internal ones, where that of another site may
 * be. Only what is reached from anywhere tells them apart.
 */
async function leadsTo(service: KZWEB2.Service, address: string): Promise<boolean> {
  const asked = new KZWEB2.Service(address); // without any log-in
  asked.ignoreXss = service.ignoreXss;
  const named = await new Promise<KZWEB2.ServiceAddresses | undefined>((resolve) => {
    asked.getAddresses((_status, addresses) => resolve(addresses));
  });
  const known = getOuterAddresses(ServiceStore.getAddresses(service));
  return getOuterAddresses(named).some((outer) => known.includes(outer));
}

const getOuterAddresses = ({ detected, external, relay } = new KZWEB2.ServiceAddresses()): string[] =>
  [...detected, external, relay].flatMap((outer) => (outer ? NetworkUtils.buildAddressString(outer) : []));
