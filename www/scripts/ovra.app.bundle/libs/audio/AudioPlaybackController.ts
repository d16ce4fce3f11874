import { Suspension } from '../Suspension';
import type { AudioRequest } from './AudioRequest';

/** `hidden`: nobody sees the page. `talking`: the speaker would be heard by the microphone. `standing`: the search doesn't play. */
export type PauseReason = 'hidden' | 'talking' | 'standing';

/** The one place where sound is played. So far it only knows what is asked for, and makes no sound. */
class PlaybackController {
  activeRequest: AudioRequest | undefined;
  #isPaused = false;
  readonly #suspension = new Suspension<PauseReason>(() => {
    this.#isPaused = true;
    return () => {
      this.#isPaused = false;
    };
  });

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
  }

  /** Is silent until the last reason has ended, also for requests that are made meanwhile. */
  pause(reason: PauseReason): void {
    this.#suspension.suspend(reason);
  }

  resume(reason: PauseReason): void {
    this.#suspension.release(reason);
  }

  stop(): void {
    this.activeRequest = undefined;
  }

  cleanup(): void {
    this.stop();
  }
}

export const AudioPlaybackController = new PlaybackController();
