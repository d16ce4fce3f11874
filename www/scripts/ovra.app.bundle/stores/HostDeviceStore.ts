import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import { appFlux, type PayloadOf, StoreModel } from '../libs/appFlux';
import { getAudioDeviceKey } from '../types/StoreUtils';

type State = {
  isPlaybackActive: boolean;
  isPlaybackSupported: boolean;
  isInteractionRequired: boolean;
  isInterrupted: boolean;
  isCaptureSupported: boolean;
  isCaptureActive: boolean;
  /** Whether the user has talked in this run, and so has allowed the microphone. */
  hasTalked: boolean;
  /** To whom the user has talked last, and when they have let go, by `steadyNow`. */
  lastTalk?: { deviceKey: string; endedAt: number };
  /** The keys of devices that gave no sound when they were last listened to. */
  silentDevices: readonly string[];
};

/** Milliseconds that somebody at a door may take to answer, before the user says something again. */
const LONGEST_ANSWER = 30_000;

/** What the device can do with sound, and does. */
class HostDeviceStoreModel extends StoreModel<State> {
  constructor() {
    super({
      isPlaybackActive: false,
      isPlaybackSupported: false,
      isInteractionRequired: true,
      isInterrupted: false,
      isCaptureSupported: false,
      isCaptureActive: false,
      hasTalked: false,
      silentDevices: [],
    });
    this.bindListeners({
      onAudioPlaybackActive: HostDeviceActions.audioPlaybackActive,
      onAudioPlaybackSupported: HostDeviceActions.audioPlaybackSupported,
      onAudioPlaybackRequiresUserInteraction: HostDeviceActions.audioPlaybackRequiresUserInteraction,
      onAudioPlaybackInterrupted: HostDeviceActions.audioPlaybackInterrupted,
      onAudioCaptureSupported: HostDeviceActions.audioCaptureSupported,
      onAudioCaptureActive: HostDeviceActions.audioCaptureActive,
      onNoteSilence: HostDeviceActions.noteSilence,
      onResetAllData: ApplicationActions.resetAllData,
    });
  }

  onAudioPlaybackActive(isPlaybackActive: boolean) {
    this.setState({ isPlaybackActive });
  }

  onAudioPlaybackSupported(isPlaybackSupported: boolean) {
    this.setState({ isPlaybackSupported });
  }

  onAudioPlaybackRequiresUserInteraction(isInteractionRequired: boolean) {
    this.setState({ isInteractionRequired });
  }

  onAudioPlaybackInterrupted(isInterrupted: boolean) {
    this.setState({ isInterrupted });
  }

  onAudioCaptureSupported(isCaptureSupported: boolean) {
    this.setState({ isCaptureSupported });
  }

  onAudioCaptureActive({ device, isActive }: PayloadOf<typeof HostDeviceActions.audioCaptureActive>) {
    const endedAt = isActive ? Number.POSITIVE_INFINITY : steadyNow();
    this.setState({
      isCaptureActive: isActive,
      hasTalked: this.state.hasTalked || isActive,
      lastTalk: { deviceKey: getAudioDeviceKey(device), endedAt },
    });
  }

  onNoteSilence({ device, isSilent }: PayloadOf<typeof HostDeviceActions.noteSilence>) {
    const key = getAudioDeviceKey(device);
    const others = this.state.silentDevices.filter((other) => other !== key);
    this.setState({ silentDevices: isSilent ? [...others, key] : others });
  }

  /** A restored backup resets, too, and no reload follows that would find out anew what the device can do. */
  onResetAllData() {
    this.setState({ isPlaybackActive: false, isCaptureActive: false, lastTalk: undefined });
  }

  /** Whether anything is being listened to, be it paused or still silent. */
  static getAudioPlaybackActive(): boolean {
    return HostDeviceStore.getState().isPlaybackActive;
  }

  static getAudioPlaybackSupported(): boolean {
    return HostDeviceStore.getState().isPlaybackSupported;
  }

  /** Whether the browser lets no sound begin until the user does something with the page. */
  static isSoundLocked(): boolean {
    const { isPlaybackSupported, isInteractionRequired } = HostDeviceStore.getState();
    return isPlaybackSupported && isInteractionRequired;
  }

  /** Whether what is being listened to stays silent for that reason. */
  static getAudioPlaybackRequiresUserInteraction(): boolean {
    return HostDeviceStore.getAudioPlaybackActive() && HostDeviceStore.isSoundLocked();
  }

  /** Whether a device gave no sound when it was last listened to. */
  static hasFailed(device: KZWEB2.AudioDevice): boolean {
    return HostDeviceStore.getState().silentDevices.includes(getAudioDeviceKey(device));
  }

  /** Whether nothing can be heard of a device that is being listened to. */
  static isSilent(device: KZWEB2.AudioDevice): boolean {
    const { isInterrupted } = HostDeviceStore.getState();
    const isHeldBack = isInterrupted || HostDeviceStore.getAudioPlaybackRequiresUserInteraction();
    return isHeldBack || HostDeviceStore.hasFailed(device);
  }

  /** Whether the user can talk. */
  static getAudioCaptureSupported(): boolean {
    return HostDeviceStore.getState().isCaptureSupported;
  }

  /** Whether the user is talking. */
  static getAudioCaptureActive(): boolean {
    return HostDeviceStore.getState().isCaptureActive;
  }

  /** Whether the user has talked in this run. */
  static hasTalked(): boolean {
    return HostDeviceStore.getState().hasTalked;
  }

  /**
   * Until when the user counts as talking with a device, or else with anybody, by `steadyNow`: after each press they wait for the
   * answer.
   */
  static getConversationEnd(device?: KZWEB2.AudioDevice): number {
    const { lastTalk } = HostDeviceStore.getState();
    const isMeant = lastTalk && (!device || lastTalk.deviceKey === getAudioDeviceKey(device));
    return isMeant ? lastTalk.endedAt + LONGEST_ANSWER : Number.NEGATIVE_INFINITY;
  }
}

const HostDeviceStore = appFlux.createStore(HostDeviceStoreModel, 'HostDeviceStore');
export default HostDeviceStore;
