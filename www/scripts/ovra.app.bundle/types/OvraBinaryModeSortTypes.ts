/** The two orders of a list that is sorted by name one way or the other. */
export const OvraBinaryModeSortTypes = {
  alphabetical: 'alphabetical',
  reverseAlphabetical: 'reverseAlphabetical',
} as const;

export type OvraBinaryModeSortType = (typeof OvraBinaryModeSortTypes)[keyof typeof OvraBinaryModeSortTypes];
