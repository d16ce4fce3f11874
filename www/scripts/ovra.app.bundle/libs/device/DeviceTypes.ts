/** Where the application runs. */
export const DeviceTypes = {
  /** Outside the phone shell. */
  browser: 'browser',
  iOS: 'iOS',
  android: 'android',
  /** The phone shell has not said yet. */
  unknown: 'unknown',
} as const;

export type DeviceType = (typeof DeviceTypes)[keyof typeof DeviceTypes];
