import { type Parameters, toPairs } from './Request';

/**
 * What an address names, in this order. Values are written as they are; a missing one adds nothing, and a list
 * repeats its name.
 */
export type Fields = Parameters;

/** Pictures and streams are loaded by their address alone. Some paths want ";" between the fields, others "&". */
export function withFields(address: string, fields: Fields, separator: ';' | '&'): string {
  const given = toPairs(fields, true).filter(([, value]) => value !== '');
  return `${address}?${given.map((field) => field.join('=')).join(separator)}`;
}

/** The address of a frame. The time at its end keeps caches from answering. */
export const withFieldsAndTime = (address: string, fields: Fields): string =>
  `${withFields(address, fields, ';')};${Date.now()}`;

/** "http" becomes "ws", and so "https" becomes "wss". */
export const toSocketAddress = (address: string): string => address.replace(/^http/i, 'ws');
