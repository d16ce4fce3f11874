/** What holds for the whole client. Times are in milliseconds. */

/** The span of a search when nobody chose one: two hours. */
export const defaultSearchTime = 7_200_000;
/** Five minutes. */
export const minimumSearchTimeMs = 300_000;
/** Seven days. */
export const maximumSearchTimeMs = 604_800_000;
/** Whether a search of so many milliseconds can be made shorter, and whether it can be made longer. */
export const canShorten = (span: number): boolean => span > minimumSearchTimeMs;
export const canLengthen = (span: number): boolean => span <= maximumSearchTimeMs;
/** Cameras and microphones together, in one search. */
export const maximumInputsAllowed = 16;
/** Systems that may be logged in at once without anybody typing a password. */
export const maximumEnabledServers = 15;
/** The panels of the largest layout, also of one that comes with a view or an address. */
export const panelCount = 48;

/** How the video is asked for, by the two selectors of the tool bar: the size is a percentage of the panel's. */
export const selectorBounds = {
  quality: { minValue: 1, maxValue: 10, initialValue: 7 },
  size: { minValue: 10, maxValue: 100, initialValue: 100 },
} as const;
