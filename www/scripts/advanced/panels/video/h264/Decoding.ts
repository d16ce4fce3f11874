/** One frame of a stream, whole. */
export type H264Frame = {
  readonly data: Uint8Array<ArrayBuffer>;
  /** When it was taken, in milliseconds since 1970. */
  readonly time: number;
};

/** A decoder of one stream, for as long as its signal doesn't abort. */
export type Decoding = {
  readonly signal: AbortSignal;
  /** The canvas on which the pictures are drawn. */
  readonly canvas: HTMLCanvasElement;
  /** Frames a second; -1 when nobody knows. */
  readonly frameRate: number;
  /** The newest picture, no more often than the screen can show one. It is the decoder's own, and soon gone. */
  show(picture: CanvasImageSource): void;
  /** The decoder has given up. Another one may begin with any key frame. */
  fail(): void;
};

/** Takes the next frame. */
export type Decode = (frame: H264Frame) => void;
