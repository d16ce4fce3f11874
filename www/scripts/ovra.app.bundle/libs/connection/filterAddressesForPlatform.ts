import type { AddressCandidate } from '../../types/AddressCandidate';
import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import { NetworkUtils } from './NetworkUtils';

/**
 * Leaves out what Android's web view fails at: addresses in numbers, except over plain HTTP to those of the old
 * kind. A failure would also unsettle the other connections to the web service.
 */
export function filterAddressesForPlatform(list: readonly AddressCandidate[]): readonly AddressCandidate[] {
  if (DeviceUtils.getDeviceType() !== DeviceTypes.android) return list;
  return list.filter(({ address }) => {
    const isSecure = address.startsWith('https');
    return !NetworkUtils.isIPv6(address) && !(isSecure && NetworkUtils.isIPv4(address));
  });
}
