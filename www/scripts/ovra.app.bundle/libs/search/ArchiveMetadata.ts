/** Where in its storage a cloud archive keeps a clip. */
export const ArchiveBlobTier = {
  GPv1: 0,
  HotStorage: 1,
  ColdStorage: 2,
  ArchiveStorage: 3,
  MovedHotFromArchive: 4,
  MovingHotFromArchive: 5,
} as const;

/** One clip of a camera. */
export type ArchiveMetadataEvent = {
  start: Date;
  end: Date;
  /** Why it was recorded, such as "alarm" or "motion". */
  type: string;
  clipId: string;
  /** One of `ArchiveBlobTier`. */
  blobTier: number;
};

/** The clips that a cloud archive has of one camera in some span. */
export class ArchiveMetadata {
  /**
   * @param url the address of the archive's search service
   * @param archiveId the cloud's own id of the camera
   */
  constructor(
    readonly url: string,
    readonly archiveId: string,
    readonly items: readonly ArchiveMetadataEvent[],
  ) {}
}
