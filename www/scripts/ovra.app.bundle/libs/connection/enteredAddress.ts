import { NetworkUtils } from './NetworkUtils';

/** The scheme that an address was entered with; empty when it has yet to be found out. */
export const schemeOf = (url: string): string => /^(https?):\/\//i.exec(url)?.[1]?.toLowerCase() ?? '';

/** Who has typed "https://" gets nothing else, whatever answers and whatever addresses the web service names. */
export const isHttpsOnly = (enteredUrl: string): boolean => schemeOf(enteredUrl) === 'https';

/** Works on the text, since a parser forgets a port that is the usual one of its scheme. */
export const withScheme = (address: string, scheme: string): string =>
  `${scheme}://${address.replace(/^https?:\/\//i, '').replace(/\/?$/, '/')}`;

/** Whether an address in use is the entered one, with either scheme, and not one that the web service has named. */
export const isEnteredAddress = (url: string, enteredUrl: string): boolean =>
  NetworkUtils.parse(url)?.href === NetworkUtils.parse(withScheme(enteredUrl, schemeOf(url)))?.href;
