import {
  needed,
  numberOf,
  type Read,
  type Reader,
  readList,
  recordOf,
  textOf,
} from '../../../api-v2/request/reading';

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

/** In milliseconds since 1970, or as a text. */
const instantOf: Reader<Date> = (sent) => {
  const time = new Date(numberOf(sent) ?? textOf(sent) ?? Number.NaN);
  return Number.isNaN(time.getTime()) ? undefined : time;
};

const recordingOf = recordOf({ start_time: instantOf, end_time: instantOf, recording_type: textOf });

/** When a clip was recorded, and why: a record within the record, as JSON. */
const describedOf: Reader<Read<typeof recordingOf>> = (sent) => {
  try {
    return recordingOf(JSON.parse(`${textOf(sent)}`));
  } catch {
    return undefined; // as if there were no text
  }
};

/** Without its id a clip can't be played. */
const clipOf = recordOf({ id: needed(textOf), blob_tier: numberOf, metadata: describedOf });

/** The beginning of 1970. `Metadata` leaves out what begins or ends there. */
const UNKNOWN_TIME = new Date(0);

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

  /** @param clips as the cloud lists them */
  static fromSource(url: string, archiveId: string, clips: readonly unknown[]): ArchiveMetadata {
    const items = readList({ clips }, 'clips', clipOf).map(({ id, blob_tier, metadata }) => ({
      start: metadata?.start_time ?? UNKNOWN_TIME,
      end: metadata?.end_time ?? UNKNOWN_TIME,
      type: metadata?.recording_type ?? 'none',
      clipId: id,
      blobTier: blob_tier ?? ArchiveBlobTier.HotStorage,
    }));
    return new ArchiveMetadata(url, archiveId, items);
  }
}
