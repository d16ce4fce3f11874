import type { AddressType } from './AddressType';

/** An address at which a web service may answer. */
export type AddressCandidate = { address: string; type: AddressType };
