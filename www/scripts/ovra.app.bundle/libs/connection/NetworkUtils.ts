import * as KZWEB2 from '../../../api-v2';
import type { ServiceAddress } from '../../types/ServiceAddress';
import {
  ConnectionTypes,
  ConnectionTypesValues,
  getConnectionType,
  getEffectiveSpeed,
} from '../device/deviceNetwork';

/** The parts of an address; nothing when the text is none, as what the user typed may be. */
function parse(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/** The address as a text that a path can be appended to; empty when a web service has named something else. */
function buildAddressString({ protocol, hostname, port, path = '/' }: ServiceAddress): string {
  if (!/^[^\s/?#@\\]+$/.test(hostname)) return '';
  const host = hostname.includes(':') ? `[${hostname}]` : hostname;
  return parse(`${protocol}://${host}:${port}${path}`)?.href ?? '';
}

/** The address that a web service is used at now. */
function serviceToNetworkAddress(service: KZWEB2.Service): ServiceAddress {
  const { protocol, hostname, port, pathname } = parse(service.url()) ?? {};
  const address = new KZWEB2.NetworkAddress(
    protocol?.replace(':', ''),
    hostname?.replace(/^\[|\]$/g, ''), // web services name such addresses without the brackets
    Number(port),
  );
  return pathname && pathname !== '/' ? { ...address, path: pathname } : address;
}

// Also what else stands for an address in numbers ends up in this form when a URL is parsed.
const isIPv4 = (url: string): boolean => /^\d+(\.\d+){3}$/.test(parse(url)?.hostname ?? '');
const isIPv6 = (url: string): boolean => parse(url)?.hostname.startsWith('[') === true;

const PRIVATE_HOST =
  /^(10|192\.168|169\.254|172\.(1[6-9]|2\d|3[01]))\.[\d.]+$|^\[(fe80:|f[cd])|^[^.[]+$|\.(local|lan|home|internal)$/;

/** Whether an address leads to somewhere else in each network: such numbers, and such names, are given out everywhere. */
const isPrivate = (url: string): boolean => PRIVATE_HOST.test(parse(url)?.hostname ?? '');

/** Addresses of web services, and the network that the device is on. */
export const NetworkUtils = {
  parse,
  buildAddressString,
  serviceToNetworkAddress,
  isIPv4,
  isIPv6,
  isPrivate,
  getEffectiveSpeed,
  getConnectionType,
  ConnectionTypes,
  ConnectionTypesValues,
};
