/** How one player is doing. */
export const PlaybackState = {
  /** Frames are being shown. */
  ok: 'ok',
  /** A stream is open, but its first frame has not come, or the next one is late. */
  awaiting: 'awaiting',
  /** Nothing has been asked for: there is no list of candidates yet, or the group has not started. */
  noVideo: 'noVideo',
  /** A candidate was refused or has broken. */
  retrievalError: 'retrievalError',
  /** A candidate has stayed silent. */
  timeout: 'timeout',
  /** The camera has no picture now, or had none at the playback time. */
  noVideoAvailable: 'noVideoAvailable',
  /** Every candidate has failed; all are tried again after a pause. */
  sourcesExhausted: 'sourcesExhausted',
  /** There is no candidate that could be played. */
  noSource: 'noSource',
} as const;

export type PlaybackState = keyof typeof PlaybackState;
