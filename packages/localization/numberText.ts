import { regionalTag } from './regionalTag';

/**
 * A number as people write it where an application speaks the language of this tag. Nothing parts its thousands: many would take
 * that for the sign before decimals.
 */
export const numberText = (number: number, tag?: string, options?: Intl.NumberFormatOptions): string =>
  new Intl.NumberFormat(regionalTag(tag), { useGrouping: false, ...options }).format(number);
