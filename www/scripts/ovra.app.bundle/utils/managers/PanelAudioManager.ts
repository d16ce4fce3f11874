import type * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import { AudioPlaybackController, type PauseReason } from '../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { followStores } from '../../libs/followStores';
import { getHeardGroupForPageType, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { getAudioDeviceKey, getServerKey } from '../../types/StoreUtils';
import { isSoundRefused } from '../audio/isSoundRefused';

/** A list that is fetched again has new objects. With another frequency, the sound that plays would have the wrong pitch. */
const isSame = (one: KZWEB2.AudioDevice | undefined, other: KZWEB2.AudioDevice | undefined) =>
  one?.frequency === other?.frequency &&
  (one && getAudioDeviceKey(one)) === (other && getAudioDeviceKey(other));

const pauseWhile = (reason: PauseReason, isPaused: boolean) =>
  isPaused ? AudioPlaybackController.pause(reason) : AudioPlaybackController.resume(reason);

/**
 * Plays the live audio input of the page on screen. The search page plays the sound of its recordings by itself, and nothing
 * live beside them.
 */
export class PanelAudioManager {
  #pageId = ApplicationStore.getCurrentPageInfo().pageId;
  #request: AudioRequest | undefined;
  #timer: number | undefined;
  readonly #unsubscribes = [
    ApplicationStore.listen(() => this.#followPage()),
    followStores(() => {
      APIFetchStore.getState(); // also while nothing is heard
      this.#followPauses();
    }),
    PanelStore.listen(() => {
      // Browsers allow sound in the very call of a tap, and not a moment later.
      if (!isSame(this.#getInput(), this.#request?.source.device)) AudioPlaybackController.unlock();
      this.#updateSoon();
    }),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    clearTimeout(this.#timer);
  }

  #followPauses(): void {
    const device = this.#request?.source.device;
    pauseWhile('refreshing', device !== undefined && APIFetchStore.isRefreshing(getServerKey(device.server)));
    pauseWhile('idle', PanelStore.getState().isHeld);
  }

  #followPage(): void {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === this.#pageId) return;
    const left = getHeardGroupForPageType(this.#pageId);
    if (PanelStore.getAudioInput(left) && isSoundRefused()) PanelActions.refuseAudioInput.defer(left);
    this.#pageId = pageId;
    this.#updateSoon();
  }

  /** Not at once: the page that is left must be gone first. */
  #updateSoon(): void {
    this.#timer ??= window.setTimeout(() => {
      this.#timer = undefined;
      this.#setInput(this.#getInput());
    });
  }

  #getInput(): KZWEB2.AudioDevice | undefined {
    const groupId = getHeardGroupForPageType(this.#pageId);
    return groupId === PanelGroupTypes.search ? undefined : PanelStore.getAudioInput(groupId);
  }

  /** What was asked for may have been given up since, as a microphone that is switched off. It is heard once it can be. */
  #setInput(device: KZWEB2.AudioDevice | undefined): void {
    const former = this.#request;
    const isPlaying = former !== undefined && AudioPlaybackController.activeRequest === former;
    const isMissing = !isPlaying && device !== undefined && AudioPlaybackController.canPlay(device);
    if (isSame(device, former?.source.device) && !isMissing) return;
    this.#request = device && new AudioRequest(new AudioRequestSource(device));
    this.#followPauses();
    if (this.#request) {
      HostDeviceActions.audioPlaybackActive({ active: true, request: this.#request });
    } else if (isPlaying) {
      // Else the page that has come plays sound of its own already.
      HostDeviceActions.audioPlaybackActive({ active: false });
    }
  }
}
