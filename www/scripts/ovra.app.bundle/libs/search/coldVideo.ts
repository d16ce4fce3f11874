/** The blanks part two sentences that other clients show in two lines. */
export const COLD_VIDEO = KZ.N_(
  'Some of the video in this search is stored in cold storage and cannot be retrieved.                     Use Tandrel Client to access this video.',
);
