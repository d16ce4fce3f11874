import ApplicationActions from '../actions/ApplicationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import { appFlux, StoreModel } from '../libs/appFlux';

type State = {
  isPlaybackActive: boolean;
  isPlaybackSupported: boolean;
  isInteractionRequired: boolean;
  isCaptureSupported: boolean;
  isCaptureActive: boolean;
};

/** What the device can do with sound, and does. */
class HostDeviceStoreModel extends StoreModel<State> {
  constructor() {
    super({
      isPlaybackActive: false,
      isPlaybackSupported: false,
      isInteractionRequired: true,
      isCaptureSupported: false,
      isCaptureActive: false,
    });
    this.bindListeners({
      onAudioPlaybackActive: HostDeviceActions.audioPlaybackActive,
      onAudioPlaybackSupported: HostDeviceActions.audioPlaybackSupported,
      onAudioPlaybackRequiresUserInteraction: HostDeviceActions.audioPlaybackRequiresUserInteraction,
      onAudioCaptureSupported: HostDeviceActions.audioCaptureSupported,
      onAudioCaptureActive: HostDeviceActions.audioCaptureActive,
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

  onAudioCaptureSupported(isCaptureSupported: boolean) {
    this.setState({ isCaptureSupported });
  }

  onAudioCaptureActive(isCaptureActive: boolean) {
    this.setState({ isCaptureActive });
  }

  /** A restored backup resets, too, and no reload follows that would find out anew what the device can do. */
  onResetAllData() {
    this.setState({ isPlaybackActive: false, isCaptureActive: false });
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

  /** Whether the user can talk. */
  static getAudioCaptureSupported(): boolean {
    return HostDeviceStore.getState().isCaptureSupported;
  }

  /** Whether the user is talking. */
  static getAudioCaptureActive(): boolean {
    return HostDeviceStore.getState().isCaptureActive;
  }
}

const HostDeviceStore = appFlux.createStore(HostDeviceStoreModel, 'HostDeviceStore');
export default HostDeviceStore;
