/** Talks to the search service of a cloud archive. */
export const CloudArchiveUtils = {
  /** The address of the picture that a camera has recorded at a time. Nothing is sent. */
  getSnapshotUrl: (url: string, archiveId: string, time: Date): string =>
    `${url}/cameras/${encodeURIComponent(archiveId)}/archives/snapshot?time=${time.toISOString()}`,
};
