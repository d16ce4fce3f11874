import HostDeviceActions from '../actions/HostDeviceActions';
import { appFlux, StoreModel } from '../libs/appFlux';

type State = {
  isPlaybackSupported: boolean;
  isInteractionRequired: boolean;
  isCaptureSupported: boolean;
  isCaptureActive: boolean;
};

/** What the device can do with sound. A reset of all data changes nothing about that. */
class HostDeviceStoreModel extends StoreModel<State> {
  constructor() {
    super({
      isPlaybackSupported: false,
      isInteractionRequired: true,
      isCaptureSupported: false,
      isCaptureActive: false,
    });
    this.bindListeners({
      onAudioPlaybackSupported: HostDeviceActions.audioPlaybackSupported,
      onAudioPlaybackRequiresUserInteraction: HostDeviceActions.audioPlaybackRequiresUserInteraction,
      onAudioCaptureSupported: HostDeviceActions.audioCaptureSupported,
      onAudioCaptureActive: HostDeviceActions.audioCaptureActive,
    });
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

  static getAudioPlaybackSupported(): boolean {
    return HostDeviceStore.getState().isPlaybackSupported;
  }

  static getAudioPlaybackRequiresUserInteraction(): boolean {
    return HostDeviceStore.getState().isInteractionRequired;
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
