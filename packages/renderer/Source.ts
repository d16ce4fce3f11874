/** A span in which a recorded candidate has video. */
export type SearchSourceRange = {
  readonly start: Date;
  readonly end: Date;
  /** The clip of the cloud archive that holds the span. */
  readonly xSvClipId?: string;
  /** When that begins, if it does so before the span. */
  readonly clipStart?: Date;
};

/** One stream that a player could play: a candidate. Its address holds a session id, so it is never logged. */
export type Source<Userdata = unknown> = {
  readonly type: 'video/x-kzws-JPEG' | 'video/x-kzws-H264' | 'application/x-kzsv-MP4';
  readonly src: string;
  /** Its kind; several candidates of one list may share it. */
  readonly key:
    | 'http-polling-jpeg'
    | 'http-polling-transcoded-jpeg'
    | 'websocket-jpeg'
    | 'websocket-transcoded-jpeg'
    | 'websocket-h264'
    | 'cloud-drive-mp4';
  /** Frames a second; 1 and -1 stand for unknown. */
  readonly fps: number;
  readonly width?: number;
  readonly height?: number;
  /** Of a JPEG, 1 to 10. */
  readonly quality?: number;
  /** Where recorded video can be had, in the order of time. None lies within another. */
  readonly ranges?: readonly SearchSourceRange[];
  /** For whoever chooses among the candidates; the renderer doesn't look at it. */
  readonly userdata?: Userdata;
};
