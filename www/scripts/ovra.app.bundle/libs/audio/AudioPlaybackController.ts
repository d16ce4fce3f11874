import type { AudioRequest } from './AudioRequest';

/** The one place where sound is played. So far it only knows what is asked for, and makes no sound. */
class PlaybackController {
  activeRequest: AudioRequest | undefined;

  isSupported(): boolean {
    return false;
  }

  /** Whether sound must wait for a gesture of the user. */
  isLocked(): boolean {
    return false;
  }

  /** Takes the place of whatever is playing. */
  play(request: AudioRequest): void {
    this.activeRequest = request;
  }

  stop(): void {
    this.activeRequest = undefined;
  }

  cleanup(): void {
    this.stop();
  }
}

export const AudioPlaybackController = new PlaybackController();
