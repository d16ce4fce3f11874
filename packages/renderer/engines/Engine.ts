import type { Source } from '../Source';
import type { Picture, Screen } from '../screen/Screen';

export const PLAYBACK_ENGINES = [
  'live/x-kzws-H264/websocket-mse',
  'live/x-kzws-JPEG/http-polling',
  'live/x-kzws-JPEG/websocket',
  'search/x-kzsv-MP4/html5-video',
  'search/x-kzws-JPEG/http-polling-client',
  'search/x-kzws-JPEG/http-polling-server',
] as const;

export type EngineId = (typeof PLAYBACK_ENGINES)[number];

/**
 * What an engine is given to do: one candidate, from one position, at one speed. A seek or another speed ends the task
 * and begins a new one. Times are milliseconds since 1970.
 */
export type Task = {
  /** Another record once more of its recording is known. Only its `ranges` differ. */
  readonly source: Source;
  /** At 0 one frame is wanted: the task ends with the first `show` or `showNothing`. */
  readonly speed: number;
  /** Aborts when the task ends. Whatever the engine has opened must close with it. */
  readonly signal: AbortSignal;
  readonly screen: Pick<Screen, 'getWantedSize' | 'add' | 'showEarly' | 'keepPictureOf' | 'isGone'>;
  /** The playback time of the group. It may stand still until the first frame is shown. */
  now(): number;
  /** Shows at once; the picture stays the engine's. A video element is seen from now on, whatever it plays. */
  show(picture: Picture, time: number): void;
  /** The frames don't tell when they were taken, and what `show` is given is the time of this device. */
  noteUndated(): void;
  /** Nothing is recorded at the playback time. */
  showNothing(): void;
  /** Whether the web service is still fetching frames of this recording: one that it doesn't have may yet come. */
  isRetrieving(): boolean;
  /** What all players of the group play. */
  listSources(): readonly Source[];
  /** The frame of the playback time has yet to come. Ends the task; after a pause, another one asks for it again. */
  postpone(): void;
  /** Passes over a damaged frame, so that the playback time doesn't wait for it. */
  skip(): void;
  /** The next frame is still on its way. Is to be called again and again while that lasts. */
  awaitData(): void;
  /** Ends the task; a `StreamFailure` says why, anything else counts as a broken stream. */
  fail(error?: unknown): void;
};

/**
 * Whose clock the time of a frame is by. Some live streams don't tell theirs: then it is when the frame has come, by the clock of this
 * device.
 */
export type FrameClock = 'recorder' | 'device';

/** Starts a task. To throw or to reject is to fail. */
export type Play = (task: Task) => void | Promise<void>;
