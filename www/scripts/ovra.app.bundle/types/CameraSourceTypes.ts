/** Where the video of a camera comes from. */
export const CameraSourceTypes = { unknown: 'unknown', nvr: 'nvr', cloudArchive: 'cloud' } as const;

export type CameraSourceType = (typeof CameraSourceTypes)[keyof typeof CameraSourceTypes];
