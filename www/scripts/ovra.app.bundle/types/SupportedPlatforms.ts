/** The class of screen. The values index tables that hold one entry for each class. */
export const PlatformTypes = { phone: 0, tablet: 1, browser: 2, unknown: 3 } as const;
export type PlatformType = (typeof PlatformTypes)[keyof typeof PlatformTypes];

/** A tablet is larger than this in both directions, in the pixels that the page counts. */
export const MIN_TABLET_DIMENSIONS = 600;
