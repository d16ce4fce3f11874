import { LIVE_EDGE } from '../../tuning';

/**
 * Measures how long a video element has stood still without saying so. Most elements that run dry stop their clock and
 * wait. WebKitGTK lets it run on, and from then on drops every frame for being late.
 */
export class Arrears {
  readonly #video: HTMLVideoElement;
  /** How far the position was behind the page's clock when it was least so. */
  #leastLag = Number.POSITIVE_INFINITY;
  /** The last three: Firefox moves the position in steps, so a single one says little. */
  #lags: number[] = [];
  /** When the element last had few frames left. */
  #shortAt = 0;

  constructor(video: HTMLVideoElement, signal: AbortSignal) {
    this.#video = video;
    for (const restart of ['playing', 'seeked'])
      video.addEventListener(restart, () => this.#forget(), { signal });
  }

  /**
   * In milliseconds.
   * @param playable how many frames the element could show without being given another
   */
  measure(playable: number): number {
    const video = this.#video;
    const now = performance.now();
    if (playable < LIVE_EDGE.plenty.frames) this.#shortAt = now;
    const isStopped = video.paused || video.seeking || video.readyState < video.HAVE_FUTURE_DATA;
    if (isStopped || now - this.#shortAt > LIVE_EDGE.plenty.time) {
      this.#forget();
      return 0;
    }
    const lag = now - video.currentTime * 1000;
    this.#leastLag = Math.min(this.#leastLag, lag);
    this.#lags = [...this.#lags.slice(-2), lag];
    return Math.min(...this.#lags) - this.#leastLag;
  }

  #forget(): void {
    this.#lags = [];
    this.#leastLag = Number.POSITIVE_INFINITY;
  }
}
