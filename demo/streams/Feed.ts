/** Where a feed puts its frames. */
export type Outlet = {
  /** Whether a frame that is due now may go out. */
  isReady(): boolean;
  send(message: Buffer): void;
};

/** Where the frames of a stream come from. */
export type Feed = {
  stop(): void;
  /** Of H.264: goes on with a clip of another size. */
  switchClip?(): void;
};
