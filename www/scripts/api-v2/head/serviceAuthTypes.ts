/** The kinds of log-in that a web service may ask for, apart from those of its recorders. */
export const serviceAuthTypes = {
  /** Not yet asked. */
  unknown: '',
  none: 'none',
  /** Through the Tessaly Manager; `info.url` is the address where it logs users in. */
  qdm: 'qdm',
} as const;
