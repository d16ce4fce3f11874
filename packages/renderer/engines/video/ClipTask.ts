import type { Task } from '../Engine';

/** A task whose engine leaves nothing out when the network is slow, as long as the playback time waits. */
export type ClipTask = Task & {
  /** The next frame is still on its way. Is called again and again while that lasts. */
  awaitData?(): void;
};
