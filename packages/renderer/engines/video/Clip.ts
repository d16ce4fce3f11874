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
  readonly #onFrame: () => void;
  readonly #life = new AbortController();
  #phase: 'loading' | 'due' | 'seeking' | 'standing' | 'playing' = 'loading';
  /** The position of the frame that the element presented last. */
  #presented = Number.NaN;
  /** Milliseconds that the last seek took: the next one aims so far ahead, else a slow one would never arrive. */
  #seekTime = 0;

  constructor(task: Task, { start, xSvClipId }: SearchSourceRange, onFrame: () => void) {
    const { signal } = this.#life;
    this.#task = task;
    this.#start = start.getTime();
    this.#onFrame = onFrame;
    this.#video = openVideo(task, signal);
    this.#video.crossOrigin = 'use-credentials'; // the archive's session is a cookie
    this.#video.src = task.source.src + (xSvClipId ? `?clipid=${encodeURIComponent(xSvClipId)}` : '');
    this.#video.addEventListener('loadedmetadata', () => this.#phase === 'due' && this.follow(), { signal });
    this.#video.addEventListener('error', () => this.#phase !== 'loading' && task.fail(), { signal });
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
    if (video.error) this.#task.fail();
    else if (video.readyState < video.HAVE_METADATA) this.#phase = 'due';
    else if (this.#phase === 'playing') this.#keepUp();
    else if (this.#phase === 'loading' || this.#phase === 'due') this.#seek();
  }

  close(): void {
    this.#life.abort();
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
    if (Math.abs(behind) > CLIPS.seekFrom) this.#seek();
    else
      this.#setRate(speed * (1 + (Math.abs(behind) > CLIPS.nudgeFrom ? Math.sign(behind) * CLIPS.nudge : 0)));
  }

  #seek(): void {
    const { speed } = this.#task;
    const video = this.#video;
    const begunAt = this.#task.now();
    const arrive = () => {
      if (speed > 0) this.#play((this.#task.now() - begunAt) / speed);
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
    if (!this.#video.ended) startPlaying(this.#video, this.#task); // at its end it would start over
    this.#showIfPresented();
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
    this.#onFrame();
    this.#task.show(this.#video, this.#start + position);
  }
}
