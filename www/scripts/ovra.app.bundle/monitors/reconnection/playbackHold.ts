import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { playbackSuspension } from '../../utils/managers/suspensions';

type Reason = 'paused' | 'refreshing';

/** Keeps video and sound still while the connections can't be relied on. Inactivity holds the video, too, but never the sound. */
export const playbackHold = {
  suspend(reason: Reason): void {
    playbackSuspension.suspend(reason);
    AudioPlaybackController.pause(reason);
  },

  release(reason: Reason): void {
    playbackSuspension.release(reason);
    AudioPlaybackController.resume(reason);
  },
};
