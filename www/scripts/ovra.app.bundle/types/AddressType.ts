/** The kinds of address that a web service can be reached at. */
export const AddressType = {
  /** In the web service's own network. */
  internal: 'internal',
  /** From outside, as the web service found out by itself. */
  detected: 'detected',
  /** From outside, as configured; also what the user entered, since nobody can tell where that leads. */
  external: 'external',
  /** Through the network relay. */
  relay: 'relay',
} as const;

export type AddressType = (typeof AddressType)[keyof typeof AddressType];
