import { checkStatus } from '../../network/request';
import { StreamFailure } from '../../network/StreamFailure';
import type { SearchSourceRange } from '../../Source';
import { frameIntervalOf } from '../../timing/sourceTimes';
import { Watchdog } from '../../timing/Watchdog';
import { CLIPS } from '../../tuning';
import type { Task } from '../Engine';
import { openVideo, seekTo, startPlaying, watchFrames } from './videoElement';

/** One clip of a cloud archive in a video element. It loads at once, and plays from the first `follow` on. */
export class Clip {
  readonly #task: Task;
  readonly #start: number;
  readonly #video: HTMLVideoElement;
  readonly #onProgress: () => void;
  readonly #life = new AbortController();
  #phase: 'loading' | 'due' | 'seeking' | 'standing' | 'playing' | 'failed' = 'loading';
  /** The position of the frame that the element presented last. */
  #presented = Number.NaN;
  /** A phone that saves power lets nothing play. The clip then goes from one frame to the next by seeks. */
  #mayPlay = true;
  /** Milliseconds that the last seek took: the next one aims so far ahead, else a slow one would never arrive. */
  #seekTime = 0;

  /** @param onProgress is called for data that has come, and for each frame */
  constructor(
    task: Task,
    { start, clipStart = start, xSvClipId }: SearchSourceRange,
    onProgress: () => void,
  ) {
    const { signal } = this.#life;
    this.#task = task;
    this.#start = clipStart.getTime();
    this.#onProgress = onProgress;
    this.#video = openVideo(task, signal);
    this.#video.crossOrigin = 'use-credentials'; // the archive's session is a cookie
    this.#video.src = task.source.src + (xSvClipId ? `?clipid=${encodeURIComponent(xSvClipId)}` : '');
    this.#video.addEventListener('loadedmetadata', () => this.#phase === 'due' && this.follow(), { signal });
    this.#video.addEventListener('error', () => this.#phase !== 'loading' && this.#fail(), { signal });
    this.#video.addEventListener('progress', onProgress, { signal });
    watchFrames(this.#video, signal, (position) => this.#onPresented(position));
  }

  /** A file may be shorter than its range says. */
  hasVideoAt(time: number): boolean {
    const length = this.#video.duration * 1000;
    return Number.isNaN(length) || time - this.#start <= length + CLIPS.seekFrom;
  }

  /** Brings the clip nearer to the playback time. */
  follow(): void {
    const video = this.#video;
    const isStarved = this.#isStarved();
    if (video.error) this.#fail();
    else if (video.readyState < video.HAVE_METADATA) this.#phase = 'due';
    else if (this.#phase === 'playing') this.#keepUp();
    else if (this.#phase === 'loading' || this.#phase === 'due' || this.#isStepping) this.#seek();
    if (isStarved) this.#task.awaitData();
  }

  close(): void {
    this.#life.abort();
  }

  get #isStepping(): boolean {
    return this.#phase === 'standing' && this.#task.speed > 0;
  }

  /** It lacks the data to begin or to go on. At its end there is none to come. */
  #isStarved(): boolean {
    const { duration, currentTime, readyState, HAVE_METADATA, HAVE_FUTURE_DATA } = this.#video;
    if (this.#phase === 'loading') return readyState < HAVE_METADATA;
    const isAtEnd = (duration - currentTime) * 1000 < 2 * frameIntervalOf(this.#task.source);
    return readyState < HAVE_FUTURE_DATA && !isAtEnd;
  }

  /** An element doesn't tell why it has failed. The archive does: its log-in has ended, or the clip is gone. */
  #fail(): void {
    if (this.#phase === 'failed') return;
    this.#phase = 'failed';
    const { signal } = this.#life;
    const ask = (mode: RequestMode) =>
      fetch(this.#video.src, { method: 'HEAD', mode, credentials: 'include', signal });
    ask('cors')
      .catch(() => ask('no-cors')) // an archive may let no page read what it refuses
      .then((response) => {
        if (response.type !== 'opaque') checkStatus(response);
        throw new StreamFailure('retrievalError'); // it is there, and damaged
      })
      .catch((reason) => signal.aborted || this.#task.fail(reason));
  }

  #getWantedPosition(): number {
    return this.#task.now() - this.#start;
  }

  #getPosition(): number {
    return Math.round(this.#video.currentTime * 1000);
  }

  #onPresented(position: number): void {
    this.#presented = position;
    if (this.#phase === 'playing') this.#show(position);
    else if (this.#phase === 'standing') this.#showIfPresented();
  }

  #keepUp(): void {
    const { speed } = this.#task;
    const behind = (this.#getWantedPosition() - this.#video.currentTime * 1000) / speed;
    if (this.#video.ended && behind >= 0) return;
    // A phone pauses it for a call, and the playback time may be waiting for its next frame.
    if (this.#video.paused && !this.#video.ended) this.#playOn();
    if (Math.abs(behind) > CLIPS.seekFrom) this.#seek();
    else
      this.#setRate(speed * (1 + (Math.abs(behind) > CLIPS.nudgeFrom ? Math.sign(behind) * CLIPS.nudge : 0)));
  }

  #seek(): void {
    const { speed } = this.#task;
    const video = this.#video;
    const begunAt = this.#task.now();
    const arrive = () => {
      if (speed > 0 && this.#mayPlay) this.#play((this.#task.now() - begunAt) / speed);
      else this.#stand();
    };
    this.#phase = 'seeking';
    video.addEventListener('seeked', arrive, { once: true, signal: this.#life.signal });
    seekTo(this.#getWantedPosition() + this.#seekTime * speed, video, this.#task);
  }

  #play(seekTime: number): void {
    this.#phase = 'playing';
    this.#seekTime = seekTime;
    this.#setRate(this.#task.speed);
    if (!this.#video.ended) this.#playOn(); // at its end it would start over
    this.#showIfPresented();
  }

  #playOn(): void {
    startPlaying(this.#video, this.#task, () => {
      this.#mayPlay = false;
      this.#stand();
    });
  }

  /** A stopped clip is drawn only once, and a busy browser says "seeked" while it still holds the frame before. */
  #stand(): void {
    this.#phase = 'standing';
    new Watchdog(CLIPS.stillWait, this.#life.signal, () => this.#show(this.#getPosition()));
    this.#showIfPresented();
  }

  #showIfPresented(): void {
    const position = this.#getPosition();
    if (Math.abs(position - this.#presented) < frameIntervalOf(this.#task.source)) this.#show(position);
  }

  #setRate(rate: number): void {
    // Browsers refuse rates beyond these; seeks then make up for the rest.
    const possible = Math.min(16, Math.max(1 / 16, rate));
    if (this.#video.playbackRate === possible) return;
    this.#task.screen.keepPictureOf(this.#video); // WebKit has none for a moment
    this.#video.playbackRate = possible;
  }

  #show(position: number): void {
    this.#onProgress();
    this.#task.show(this.#video, this.#start + position);
  }
}
