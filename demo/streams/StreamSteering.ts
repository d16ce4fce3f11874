import type { Id } from '../Id';

/**
 * `garbage`: a few messages that are no frames. `halfFrame`: the first half of the next frame, as a whole message.
 * `cut`: the connection ends in the middle of a message.
 */
export type StreamFault = 'garbage' | 'halfFrame' | 'cut';

/** The video WebSockets. */
export type StreamSteering = {
  /** How many video WebSockets are open. */
  openStreams(): number;
  /** The same for each camera and digital-PTZ view of a recorder that has any open, by its id. */
  openStreamsByCamera(recorder: Id): Record<string, number>;
  /** The cameras stop sending, also on sockets that are opened later. The sockets stay open. */
  pauseStreams(): void;
  /** JPEG goes on with the picture of now, H.264 with the frame after the last one. */
  resumeStreams(): void;
  /** Lets a fault happen once on every open video WebSocket. */
  disturbStreams(fault: StreamFault): void;
  /** Every open H.264 stream goes on with the first frame of a clip of another size, as when a camera is set up anew. */
  switchClips(): void;
};
