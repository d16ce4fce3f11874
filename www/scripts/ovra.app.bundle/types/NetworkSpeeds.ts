/** How fast the device's network is, told by what it compares to. */
export const NetworkSpeeds = {
  unknown: 'unknown',
  cell_2g_slow: 'cell_2g_slow',
  cell_2g: 'cell_2g',
  cell_3g: 'cell_3g',
  /** As fast as 4G or faster, also without a cable or a mobile network. */
  cell_4g: 'cell_4g',
} as const;

export type NetworkSpeed = (typeof NetworkSpeeds)[keyof typeof NetworkSpeeds];
