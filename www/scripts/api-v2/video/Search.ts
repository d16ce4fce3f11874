import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { getSearchFrameAddress } from '../search/frameAddress';
import { getSearchStatus, getTime, playing, setSpeed, step, type TimeCallback } from '../search/playback';
import { type RecordedInput, splitInputs } from '../server/inputs';
import { closeSession } from '../server/session';
import type { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';
import type { SearchAudioInfo, SearchFrameCounts, SearchStatus, SearchVideoInfo } from './searchRecords';

/**
 * An open search in the recordings of one recorder. The web service plays it, and keeps it until it is logged out.
 * Its id is also the session of its sound and of its digital-PTZ views.
 */
export class Search {
  readonly server: Server | null;
  readonly cameras: readonly Camera[];
  readonly audioInputs: readonly AudioDevice[];
  /** The video frames that can be played; 0 or less when nothing was recorded. */
  readonly frames: number;
  /** Older web services don't count the sound. */
  readonly frameInfo: SearchFrameCounts | undefined;

  /** @param start, end what was really searched, where the web service tells */
  constructor(
    readonly searchId = '',
    inputs: readonly RecordedInput[] = [],
    readonly start?: Date,
    readonly end?: Date,
    frames: number | SearchFrameCounts = 0,
    readonly audioInformation?: readonly SearchAudioInfo[],
    readonly videoInformation?: readonly SearchVideoInfo[],
  ) {
    const { cameras, audioInputs } = splitInputs(inputs);
    this.server = inputs[0]?.server ?? null;
    this.cameras = cameras;
    this.audioInputs = audioInputs;
    this.frames = typeof frames === 'number' ? frames : frames.video;
    this.frameInfo = typeof frames === 'number' ? undefined : frames;
  }

  /** @param speed hundredths of normal speed; below 0 it plays backwards, at 0 it pauses */
  setSpeed(callback: Callback<[speedInForce: number]>, speed: number): void {
    setSpeed(this.#session(), callback, speed);
  }

  playing(callback: Callback<[isPlaying: boolean]>): void {
    playing(this.#session(), callback);
  }

  /** @param stepSize frames, such as "+1" or -1 */
  step(callback: Callback<[frame: number]>, stepSize?: number | string): void {
    step(this.#session(), callback, stepSize);
  }

  /** Where playback stands. */
  getTime(callback: TimeCallback): void {
    getTime(this.#session(), callback);
  }

  getStatus(callback: Callback<[progress: SearchStatus]>): void {
    getSearchStatus(this.#session(), callback);
  }

  /** Ends the search. The log-in to the recorder stays. */
  logout(callback?: Callback): void {
    closeSession(this.#session(), callback);
  }

  /** The address of the frame that was recorded at a time; the empty text when the camera offers none. */
  getFrame(
    camera: Camera,
    time: Date,
    width: number,
    height: number,
    quality: number,
    streamId?: string,
  ): string {
    return getSearchFrameAddress(this, camera, time, { width, height, quality }, streamId);
  }

  #session(): Server {
    if (!this.server) throw new Error('Inputs required');
    return this.server.withSession(this.searchId);
  }
}
