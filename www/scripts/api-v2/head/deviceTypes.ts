/** The video standard that a recorder's device reports. */
export const videoStandards = { none: 0, ntsc: 1, pal: 2, unknown: 3 } as const;

/** How a recorder connects to a device. */
export const connectionProtocols = { none: 0, http: 1, preferHttps: 2, requireHttps: 3 } as const;
