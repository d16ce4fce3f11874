import { AddressType } from '../../types/AddressType';
import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import type { Place } from './findWebService';
import { NetworkUtils } from './NetworkUtils';

/** The scheme that an address was entered with; empty when it has yet to be found out. */
export const schemeOf = (url: string): string => /^(https?):\/\//i.exec(url)?.[1]?.toLowerCase() ?? '';

/** Who has typed "https://" gets nothing else, whatever answers and whatever addresses the web service names. */
export const isHttpsOnly = (enteredUrl: string): boolean => schemeOf(enteredUrl) === 'https';

/** Works on the text, since a parser forgets a port that is the usual one of its scheme. */
const withScheme = (address: string, scheme: string): string =>
  `${scheme}://${address.replace(/^https?:\/\//i, '').replace(/\/?$/, '/')}`;

/** Whether an address in use is the entered one, with either scheme, and not one that the web service has named. */
export const isEnteredAddress = (url: string, enteredUrl: string): boolean =>
  NetworkUtils.parse(url)?.href === NetworkUtils.parse(withScheme(enteredUrl, schemeOf(url)))?.href;

/** The places that an entered address may stand for, the likely one first. */
export const resolveEnteredAddress = (enteredUrl: string): Place[] =>
  getSchemes(enteredUrl).map((schemes) =>
    schemes.flatMap((scheme) => {
      const { href: address } = NetworkUtils.parse(withScheme(enteredUrl, scheme)) ?? {};
      return address ? [{ address, type: AddressType.external }] : []; // as nobody can tell where it leads
    }),
  );

function getSchemes(enteredUrl: string): string[][] {
  const typed = schemeOf(enteredUrl);
  if (typed === 'https') return [['https']];
  // Android's web view fails at secure connections to an address in numbers.
  const isInsecure =
    DeviceUtils.getDeviceType() === DeviceTypes.android &&
    NetworkUtils.isIPv4(withScheme(enteredUrl, 'http'));
  if (isInsecure) return [['http']];
  // Browsers hide where a plain address leads to, so that the one with HTTPS must be asked by itself.
  return typed === 'http' ? [['http'], ['https']] : [['https', 'http']];
}
