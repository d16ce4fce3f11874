import type { Id } from '../Id';

/**
 * Something recorded, in milliseconds since 1970, and why, as the bits of `head/metadataFlags`. Replies tell whole
 * seconds only.
 */
export type Stretch = { readonly start: number; readonly end: number; readonly flags: number };

/** A clip in the cloud archive. What isn't given is as with the archive's own clips. */
export type ArchivedClip = {
  /** Milliseconds since 1970. */
  readonly start: number;
  readonly end: number;
  /** In which storage it lies: clips in 3 and 5 can't be had. */
  readonly tier?: number;
  readonly type?: 'alarm' | 'motion' | 'none';
  /** Takes the place of the JSON text that tells its times and type. */
  readonly metadata?: string;
};

/** What records, by its id on its recorder. */
export type RecordingDevice = { camera: Id } | { microphone: Id };

/** What a session is for that was opened on recordings. */
export type SearchKind = 'search' | 'metadata' | 'thumbnails';

/**
 * How a web service says that it has no frame: by an empty answer, or by a picture of one pixel. Unless told otherwise, both
 * occur: for single frames of recordings, every other camera of a list has the pixel.
 */
export type NoFrame = 'empty' | 'mixed' | 'pixel';

/** What was recorded, and who searches and exports it. */
export type RecordingSteering = {
  /**
   * From now on, a camera or microphone has recorded this and nothing else, whatever its age. `scatterStretches` makes
   * many.
   */
  setRecordings(recorder: Id, device: RecordingDevice, stretches: readonly Stretch[]): void;
  /** A recorder takes so many milliseconds to write what it sees and hears, from now on. */
  setWritingTime(recorder: Id, milliseconds: number): void;
  /** With `pixel`, live pictures and those of searches that play come so as well. */
  setNoFrame(noFrame: NoFrame): void;
  /** From now on, the archive has these clips of a camera and no others, whatever the recorder has recorded. */
  setClips(recorder: Id, camera: Id, clips: readonly ArchivedClip[]): void;
  /** The archive also lists so many cameras of other sites, and those first. */
  addCloudCameras(count: number): void;
  /** Every search, also an open one, gets no further than this part of its frames, from 0 to 1, and says why. */
  stopRetrieval(part: number, reason: 'errorSpace' | 'errorUnknown'): void;
  /** How many sessions are open on recordings. */
  openSearches(): Record<SearchKind, number>;
  /** How many exports nobody has ended, finished ones included. */
  openExports(): number;
  /** Every export, also one that is open, fails at this part, from 0 to 1; without one, they work on. */
  failExports(part?: number): void;
};
