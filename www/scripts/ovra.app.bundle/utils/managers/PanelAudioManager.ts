import type * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { getPanelGroupForPageType, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import { AudioCaptureController } from '../audio/AudioCaptureController';

const isAudioLocked = () =>
  HostDeviceStore.getAudioPlaybackSupported() && HostDeviceStore.getAudioPlaybackRequiresUserInteraction();

/**
 * Plays the live audio input of the page on screen, and ends talking when the page's audio output changes. The search page
 * plays the sound of its recordings by itself, and nothing live beside them.
 */
export class PanelAudioManager {
  #pageId = ApplicationStore.getCurrentPageInfo().pageId;
  #audioInput: KZWEB2.AudioDevice | undefined;
  #audioOutput: KZWEB2.AudioDevice | undefined;
  #timer: number | undefined;
  readonly #unsubscribes = [
    ApplicationStore.listen(() => this.#followPage()),
    PanelStore.listen(() => this.#updateSoon()),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    clearTimeout(this.#timer);
  }

  #followPage(): void {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === this.#pageId) return;
    const left = getPanelGroupForPageType(this.#pageId);
    // The user was asked for permission to play sound, and has gone without giving it.
    if (PanelStore.getAudioInput(left) && isAudioLocked()) PanelActions.removeAudioInput.defer(left);
    this.#pageId = pageId;
    this.#updateSoon();
  }

  /** Not at once: the page that is left must be gone first. */
  #updateSoon(): void {
    this.#timer ??= window.setTimeout(() => {
      this.#timer = undefined;
      const groupId = getPanelGroupForPageType(this.#pageId);
      const isRecorded = groupId === PanelGroupTypes.search;
      this.#setInput(isRecorded ? undefined : PanelStore.getAudioInput(groupId));
      this.#setOutput(PanelStore.getAudioOutput(groupId));
    });
  }

  #setInput(device: KZWEB2.AudioDevice | undefined): void {
    if (device === this.#audioInput) return;
    this.#audioInput = device;
    HostDeviceActions.audioPlaybackActive.defer({ active: false });
    if (!device) return;
    const request = new AudioRequest(new AudioRequestSource(device));
    HostDeviceActions.audioPlaybackActive.defer({ active: true, request });
  }

  #setOutput(device: KZWEB2.AudioDevice | undefined): void {
    if (device === this.#audioOutput) return;
    this.#audioOutput = device;
    AudioCaptureController.stopAudioCapture();
  }
}
