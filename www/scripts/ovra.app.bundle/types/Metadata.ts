import type { Camera } from './Camera';

/** A span of a search, as its timeline shows it. */
export type MetadataEvent = {
  source: Camera;
  start: Date;
  end: Date;
  /** The clip of the cloud archive; recorders have none. */
  svClipId?: string;
  /** Whether it can be played. */
  isAvailable: boolean;
};

/** What a search has found of one camera. */
export type MetadataItem = {
  source: Camera;
  events: readonly MetadataEvent[];
  playableEvents(): readonly MetadataEvent[];
};

/** What a search has found. */
export type Metadata = { items: readonly MetadataItem[] };
