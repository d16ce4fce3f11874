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

/** A clip as the cloud lists it. */
export type ClipRecord = {
  id: string;
  blob_tier: number;
  /** JSON with the clip's times, in milliseconds since 1970 or as texts, and why it was recorded. */
  metadata: string;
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

  /** A clip with an unreadable text lies at the beginning of 1970, where `Metadata` leaves it out. */
  static fromSource(url: string, archiveId: string, clips: readonly ClipRecord[]): ArchiveMetadata {
    const items = clips.map(({ id, blob_tier, metadata }) => {
      const { start_time, end_time, recording_type = 'none' } = readTimes(metadata);
      return {
        start: new Date(start_time),
        end: new Date(end_time),
        type: recording_type,
        clipId: id,
        blobTier: blob_tier,
      };
    });
    return new ArchiveMetadata(url, archiveId, items);
  }
}

type ClipTimes = { start_time: number | string; end_time: number | string; recording_type?: string };

function readTimes(text: string): ClipTimes {
  try {
    const times: ClipTimes | null = JSON.parse(text);
    if (times) return times;
  } catch {
    // It is the same as a text that holds nothing.
  }
  return { start_time: 0, end_time: 0 };
}
