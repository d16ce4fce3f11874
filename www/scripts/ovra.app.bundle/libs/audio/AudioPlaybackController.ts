import type { AudioRequest } from './AudioRequest';

/** The one place where sound is played. So far it only knows what is asked for, and makes no sound. */
class PlaybackController {
  activeRequest: AudioRequest | undefined;
  #isPaused = false;

  isSupported(): boolean {
    return false;
  }

  /** Whether sound must wait for a gesture of the user. */
  isLocked(): boolean {
    return false;
  }

  isActive(): boolean {
    return this.activeRequest !== undefined && !this.#isPaused;
  }

  /** Takes the place of whatever is playing. */
  play(request: AudioRequest): void {
    this.activeRequest = request;
    this.#isPaused = false;
  }

  /** Is silent until it goes on with the same request. */
  pause(): void {
    this.#isPaused = true;
  }

  resume(): void {
    this.#isPaused = false;
  }

  stop(): void {
    this.activeRequest = undefined;
  }

  cleanup(): void {
    this.stop();
  }
}

export const AudioPlaybackController = new PlaybackController();
