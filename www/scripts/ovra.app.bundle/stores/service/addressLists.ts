import type * as KZWEB2 from '../../../api-v2';
import { schemeOf } from '../../libs/connection/enteredAddress';
import { filterAddressesForPlatform } from '../../libs/connection/filterAddressesForPlatform';
import { NetworkUtils } from '../../libs/connection/NetworkUtils';
import type { AddressCandidate, AddressList } from '../../types/AddressCandidate';
import { AddressType } from '../../types/AddressType';
import type { ServiceAddress } from '../../types/ServiceAddress';

/** Where a web service may answer, as far as known. */
export type KnownAddresses = {
  /** What the web service has named. */
  addresses?: KZWEB2.ServiceAddresses;
  /** What the user entered. */
  originalAddress?: ServiceAddress;
  /** What was chosen last. */
  lastAddress?: ServiceAddress;
};

/**
 * HTTPS before HTTP, and the own network before the ways from outside.
 *
 * @param secure the entered address, where it was typed with "https://"
 */
export function getBestAddressList(known: KnownAddresses, secure?: ServiceAddress): AddressList {
  if (!known.addresses) return {};
  const { entered, internal, external, detected, relay } = group(
    known.addresses,
    secure ?? known.originalAddress,
  );
  return toList(
    [
      ...entered.https,
      ...internal.https,
      ...external.https,
      ...detected.https,
      ...entered.http,
      ...internal.http,
      ...relay,
      ...external.http,
      ...detected.http,
    ],
    secure,
  );
}

/** First what worked last, then what is reached from anywhere. */
export function getLikelyAddressList(known: KnownAddresses, secure?: ServiceAddress): AddressList {
  if (!known.addresses) return {};
  const { entered, internal, external, detected, relay } = group(
    known.addresses,
    secure ?? known.originalAddress,
  );
  return toList(
    [
      ...last(known),
      ...relay,
      ...detected.http,
      ...external.http,
      ...internal.http,
      ...entered.http,
      ...detected.https,
      ...external.https,
      ...internal.https,
      ...entered.https,
    ],
    secure,
  );
}

function group(addresses: KZWEB2.ServiceAddresses, original: ServiceAddress | undefined) {
  const { internal, detected, external, relay } = addresses;
  const named = [...internal, ...detected, external, relay].filter((address) => address !== null);
  const isNew = original && !named.some((address) => isSameAddress(address, original));
  return {
    entered: byProtocol(isNew ? [original] : [], AddressType.external),
    internal: byProtocol(internal, AddressType.internal),
    detected: byProtocol(detected, AddressType.detected),
    external: byProtocol(external ? [external] : [], AddressType.external),
    relay: relay ? [toCandidate(relay, AddressType.relay)] : [],
  };
}

const byProtocol = (addresses: readonly ServiceAddress[], type: AddressType) => {
  const over = (wanted: string) =>
    addresses.filter(({ protocol }) => protocol === wanted).map((address) => toCandidate(address, type));
  return { https: over('https'), http: over('http') };
};

/** The last address, as the relay's where it is that one: its kind decides what the recorders deliver. */
function last({ addresses, lastAddress }: KnownAddresses): AddressCandidate[] {
  if (!lastAddress) return [];
  const isRelay = addresses?.relay && isSameAddress(addresses.relay, lastAddress);
  return [toCandidate(lastAddress, isRelay ? AddressType.relay : AddressType.external)];
}

const toCandidate = (address: ServiceAddress, type: AddressType): AddressCandidate => ({
  address: NetworkUtils.buildAddressString(address),
  type,
});

function toList(candidates: readonly AddressCandidate[], secure: ServiceAddress | undefined): AddressList {
  const allowed = candidates.filter(({ address }) =>
    secure ? schemeOf(address) === 'https' : address !== '',
  );
  const usable = filterAddressesForPlatform(allowed);
  // What the user has asked for is tried on any platform: there is no HTTP to take its place.
  const asked = secure && NetworkUtils.buildAddressString(secure);
  const list = allowed.filter((candidate) => usable.includes(candidate) || candidate.address === asked);
  return { list, timeout: NetworkUtils.getNetworkTimeout(list) };
}

/** Whether two addresses lead to the same place. */
export function isSameAddress(one: ServiceAddress, other: ServiceAddress): boolean {
  return NetworkUtils.buildAddressString(one) === NetworkUtils.buildAddressString(other);
}
