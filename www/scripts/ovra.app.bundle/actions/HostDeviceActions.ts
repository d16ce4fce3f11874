import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { AudioPlaybackController } from '../libs/audio/AudioPlaybackController';
import type { AudioRequest } from '../libs/audio/AudioRequest';

/** What the device that the application runs on is, and can do, and does with sound. */
class HostDeviceActionSet {
  /** The ids by which web services know a device belong to another one, which keeps them. */
  forgetIds() {
    return true;
  }

  /** Tells that the device may be larger than it was taken for. */
  sizeChanged() {
    return true;
  }

  audioPlaybackSupported(isSupported: boolean) {
    return isSupported;
  }

  audioPlaybackRequiresUserInteraction(isRequired: boolean) {
    return isRequired;
  }

  /** Whether a call or the like has taken the sound. */
  audioPlaybackInterrupted(isInterrupted: boolean) {
    return isInterrupted;
  }

  audioCaptureSupported(isSupported: boolean) {
    return isSupported;
  }

  /** Whether what the user says is being sent to a device. Every press to talk ends with that, also one that sent nothing. */
  audioCaptureActive(capture: { device: KZWEB2.AudioDevice; isActive: boolean }) {
    return capture;
  }

  /** Whether a device gives no sound although somebody listens to it. */
  noteSilence(silence: { device: KZWEB2.AudioDevice; isSilent: boolean }) {
    return silence;
  }

  /** Plays a request, or stops what is playing. Gives whether anything is being listened to. */
  audioPlaybackActive({ active, request }: { active: boolean; request?: AudioRequest }) {
    if (!active) AudioPlaybackController.stop();
    return active && (!request || AudioPlaybackController.play(request));
  }
}

const HostDeviceActions = appFlux.createActions(HostDeviceActionSet, 'HostDeviceActions');
export default HostDeviceActions;
