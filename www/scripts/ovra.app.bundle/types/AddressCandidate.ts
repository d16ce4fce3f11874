import type { AddressType } from './AddressType';

/** An address at which a web service may answer. */
export type AddressCandidate = { address: string; type: AddressType };

/** Candidates in the order in which they are preferred; empty as long as a web service has not named any. */
export type AddressList =
  | {
      list: readonly AddressCandidate[];
      /** Milliseconds that trying them all takes at most. */
      timeout: number;
    }
  | { list?: undefined; timeout?: undefined };
