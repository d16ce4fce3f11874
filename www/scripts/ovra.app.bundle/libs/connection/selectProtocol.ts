import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import { isEnteredAddress, isHttpsOnly, withScheme } from './enteredAddress';
import { NetworkUtils } from './NetworkUtils';
import { probe } from './probe';

/** Milliseconds for each of the two. */
const PROTOCOL_TIMEOUT = 5000;

/**
 * The address with the first scheme that something answers to: HTTPS, else HTTP.
 *
 * @param enteredUrl what the user has typed, which may rule out HTTP, and alone tells whether a port was given
 */
export async function selectProtocol(inUse: string, enteredUrl: string): Promise<string | undefined> {
  const address = isEnteredAddress(inUse, enteredUrl) ? enteredUrl : inUse;
  for (const scheme of getSchemes(inUse, enteredUrl)) {
    const url = withScheme(address, scheme);
    if (NetworkUtils.parse(url) && (await probe(url, PROTOCOL_TIMEOUT))) return url;
  }
  return undefined;
}

function getSchemes(inUse: string, enteredUrl: string): string[] {
  if (isHttpsOnly(enteredUrl)) return ['https'];
  // Android's web view fails at secure connections to an address in numbers.
  const isInsecure = DeviceUtils.getDeviceType() === DeviceTypes.android && NetworkUtils.isIPv4(inUse);
  return isInsecure ? ['http'] : ['https', 'http'];
}
