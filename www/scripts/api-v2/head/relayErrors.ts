/** Why a web service could not be connected to its relay. */
export const relayErrors = {
  /** It is, or isn't meant to be. */
  none: 0,
  internal: 1,
  connect: 2,
  getAddr: 3,
  request: 4,
  login: 6,
  proxy: 7,
} as const;
