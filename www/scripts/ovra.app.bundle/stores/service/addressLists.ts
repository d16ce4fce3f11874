import * as KZWEB2 from '../../../api-v2';
import type { ListedRecorder } from '../../../api-v2/server/listedRecorders';
import { isHttpsOnly, resolveEnteredAddress, schemeOf } from '../../libs/connection/enteredAddress';
import { filterAddressesForPlatform } from '../../libs/connection/filterAddressesForPlatform';
import type { Place, SoughtService } from '../../libs/connection/findWebService';
import { NetworkUtils } from '../../libs/connection/NetworkUtils';
import type { AddressCandidate } from '../../types/AddressCandidate';
import { AddressType } from '../../types/AddressType';
import type { ServiceAddress } from '../../types/ServiceAddress';

/** In the web service's own network, or the ways to it from elsewhere. */
type Side = 'inside' | 'outside';

/** Where a web service may answer, as far as known. */
export type KnownAddresses = {
  /** What the web service has named. */
  addresses?: KZWEB2.ServiceAddresses;
  /** What the user entered. */
  originalAddress?: ServiceAddress;
  /** What was chosen last. */
  lastAddress?: ServiceAddress;
  /** The recorders that the web service lists, or has listed. They tell it from all others. */
  recorders?: readonly ListedRecorder[];
  /** Those from before the user entered its address anew, until it lists some there. They tell whose settings are whose, not who it is. */
  formerRecorders?: readonly ListedRecorder[];
  /** The addresses at which it was reached by HTTPS, but for the relay, which always has it. */
  secureAddresses?: readonly string[];
};

/** All places where a web service may be, of which the address in use comes first. */
export function listPlaces(
  known: KnownAddresses,
  enteredUrl: string,
): Pick<SoughtService, 'first' | 'others'> {
  const entered = resolveEnteredAddress(enteredUrl);
  const named = listAddresses(known, enteredUrl).filter((candidate) => !isAmong(entered.flat(), candidate));
  const [first = [], ...others] = [getLast(known), ...entered, ...named.map((candidate) => [candidate])]
    .map((place) => withoutUnsafe(place, known, enteredUrl))
    .filter(({ length }) => length > 0);
  return { first, others: others.filter((place) => !place.every((candidate) => isAmong(first, candidate))) };
}

/** Those that are known, the best first: HTTPS before HTTP, and the own network before the ways from outside. */
export function listAddresses(known: KnownAddresses, enteredUrl: string): Place {
  const named = listNamed(known.addresses);
  const original = known.originalAddress && toCandidate(known.originalAddress, AddressType.external);
  const entered = original && !isAmong(named, original) ? [original] : [];
  const { internal, external, detected, relay } = AddressType;
  const over = (protocol: string, type: AddressType) =>
    named.filter((candidate) => candidate.type === type && schemeOf(candidate.address) === protocol);
  const enteredOver = (protocol: string) => entered.filter(({ address }) => schemeOf(address) === protocol);
  const list = [
    ...enteredOver('https'),
    ...over('https', internal),
    ...over('https', external),
    ...over('https', detected),
    ...enteredOver('http'),
    ...over('http', internal),
    ...named.filter(({ type }) => type === relay),
    ...over('http', external),
    ...over('http', detected),
  ];
  return withoutUnsafe(filterAddressesForPlatform(list), known, enteredUrl);
}

const isAmong = (place: Place, { address }: AddressCandidate): boolean =>
  place.some((candidate) => candidate.address === address);

/** Only the user leads from HTTPS back to HTTP, by entering an address. Inside and outside are judged apart. */
function withoutUnsafe(candidates: Place, known: KnownAddresses, enteredUrl: string): Place {
  const secure = known.secureAddresses?.map((address) => ({ address, type: AddressType.external })) ?? [];
  const secured = filterAddressesForPlatform(secure).map(({ address }) => sideOf(address, known));
  const isSafe = ({ address }: AddressCandidate) =>
    schemeOf(address) === 'https' ||
    (address !== '' && !isHttpsOnly(enteredUrl) && !secured.includes(sideOf(address, known)));
  return candidates.filter(isSafe);
}

/** What is named over HTTP, where anybody may answer, takes away no address at which the web service has been reached by HTTPS. */
export function keepSecure(
  named: KZWEB2.ServiceAddresses,
  { addresses: known = new KZWEB2.ServiceAddresses(), secureAddresses = [] }: KnownAddresses,
): KZWEB2.ServiceAddresses {
  const stillNamed = listNamed(named).map(({ address }) => address);
  const lost = secureAddresses.filter((address) => !stillNamed.includes(address));
  const isLost = (address: ServiceAddress) => lost.includes(NetworkUtils.buildAddressString(address));
  const outside = known.external ? [known.external, ...known.detected] : known.detected;
  return new KZWEB2.ServiceAddresses(
    [...named.internal, ...known.internal.filter(isLost)],
    [...named.detected, ...outside.filter(isLost)],
    named.external,
    named.relay,
  );
}

/** On which side of its network a web service is reached at an address. What it hasn't named itself tells by its form. */
function sideOf(url: string, { addresses }: KnownAddresses): Side {
  const named = listNamed(addresses).find(({ address }) => address === url);
  const isInside = named ? named.type === AddressType.internal : NetworkUtils.isPrivate(url);
  return isInside ? 'inside' : 'outside';
}

/** What was chosen last. Its kind decides what the recorders deliver, where that is the relay. */
function getLast({ addresses, lastAddress }: KnownAddresses): Place {
  if (!lastAddress) return [];
  const last = toCandidate(lastAddress, AddressType.external);
  return [listNamed(addresses).find(({ address }) => address === last.address) ?? last];
}

const listNamed = ({ relay, internal, external, detected } = new KZWEB2.ServiceAddresses()): Place => [
  ...(relay ? [toCandidate(relay, AddressType.relay)] : []),
  ...internal.map((address) => toCandidate(address, AddressType.internal)),
  ...(external ? [toCandidate(external, AddressType.external)] : []),
  ...detected.map((address) => toCandidate(address, AddressType.detected)),
];

const toCandidate = (address: ServiceAddress, type: AddressType): AddressCandidate => ({
  address: NetworkUtils.buildAddressString(address),
  type,
});

/** Whether two addresses lead to the same place. */
export function isSameAddress(one: ServiceAddress, other: ServiceAddress): boolean {
  return NetworkUtils.buildAddressString(one) === NetworkUtils.buildAddressString(other);
}
