import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import type { AudioRequest } from '../../libs/audio/AudioRequest';
import { getPanelGroupForPageType } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { getAudioDeviceKey } from '../../types/StoreUtils';
import { playbackSuspension } from '../../utils/managers/suspensions';
import { isReconnecting } from './isReconnecting';

type Reason = 'paused' | 'refreshing';

/** Keeps video and sound still while the connections can't be relied on. Inactivity holds the video, too, but never the sound. */
export class PlaybackHold {
  #audio: AudioRequest | undefined;

  suspend(reason: Reason): void {
    playbackSuspension.suspend(reason);
    const playing = AudioPlaybackController.activeRequest;
    if (!playing) return;
    this.#audio = playing;
    AudioPlaybackController.stop();
  }

  release(reason: Reason): void {
    playbackSuspension.release(reason);
    const audio = this.#audio;
    if (!audio || isReconnecting()) return;
    this.#audio = undefined;
    if (isStillChosen(audio)) AudioPlaybackController.play(audio);
  }
}

/** The user may have left the page meanwhile, or have chosen another device. */
function isStillChosen({ source }: AudioRequest): boolean {
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const chosen = PanelStore.getAudioInput(getPanelGroupForPageType(pageId));
  return chosen !== undefined && getAudioDeviceKey(chosen) === getAudioDeviceKey(source.device);
}
