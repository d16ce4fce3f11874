/** The unit in which a web service counts the age of its log file. */
export const serviceLogFileIntervalTypes = {
  /** The file is kept whatever its age. */
  none: 'none',
  hours: 'hours',
  days: 'days',
  weeks: 'weeks',
} as const;

/** How much a web service logs: what weighs at least as much as the level. */
export const serviceLoggingLevels = {
  NOTSET: 0,
  DEBUG: 10,
  INFO: 20,
  WARNING: 30,
  ERROR: 40,
  CRITICAL: 50,
} as const;

/** What a web service with HTTPS does with requests that come by plain HTTP. */
export const httpPolicy = {
  /** It answers them as well. */
  none: 'none',
  redirect: 'redirect',
  disabled: 'disabled',
} as const;

/** Through what else than its recorders a web service logs its users in. */
export const serviceExternalAuthTypes = {
  none: 'none',
  /** The Tessaly Manager. */
  qdm: 'qdm',
} as const;

/** From where the configuration of a web service can be reached. */
export const configAccessLevel = {
  /** From everywhere but through its relay. */
  noRelay: 'noRelay',
  /** From its own machine alone. */
  localhostOnly: 'localhostOnly',
} as const;

/** Where the certificate of a web service comes from. */
export const sslConfigType = {
  none: 'none',
  /** An administrator has imported it. */
  external: 'external',
  /** The web service gets and renews it by itself. */
  acme: 'acme',
} as const;

/** How far a web service is with getting a certificate by itself. */
export const acmeSSLRequestStatus = { pending: 'pending', success: 'success', failed: 'failed' } as const;

/** How far a web service is with downloading a newer version of itself. */
export const downloadUpdateStatusTypes = { notStarted: 0, downloading: 1, completed: 2, error: 3 } as const;
