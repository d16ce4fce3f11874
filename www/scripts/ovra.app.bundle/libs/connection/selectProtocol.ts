import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import { NetworkUtils } from './NetworkUtils';
import { probe } from './probe';

/** Milliseconds for each of the two. */
const PROTOCOL_TIMEOUT = 5000;

/** The address with the first scheme that something answers to: HTTPS, else HTTP. */
export async function selectProtocol(address: string): Promise<string | undefined> {
  // Android's web view fails at secure connections to an address in numbers.
  const isInsecure = DeviceUtils.getDeviceType() === DeviceTypes.android && NetworkUtils.isIPv4(address);
  for (const scheme of isInsecure ? ['http:'] : ['https:', 'http:']) {
    const url = withScheme(address, scheme);
    if (url && (await probe(url, PROTOCOL_TIMEOUT)).success) return url;
  }
  return undefined;
}

function withScheme(address: string, scheme: string): string | undefined {
  const url = NetworkUtils.parse(address);
  return url && Object.assign(url, { protocol: scheme }).href;
}
