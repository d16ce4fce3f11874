/** Why a stretch was recorded; `freeRun` needed no reason. */
export const metadataFlags = { freeRun: 'freeRun', alarm: 'alarm', motion: 'motion' } as const;

export type MetadataFlag = keyof typeof metadataFlags;

/** The same as the web service sends it, in one number. Free run is no bit, but the absence of all. */
export const FLAG_FREE_RUN = 0x00;
export const FLAG_ALARM = 0x40;
export const FLAG_MOTION = 0x80;
