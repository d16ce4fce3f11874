import { appFlux } from '../libs/appFlux';
import { AudioPlaybackController } from '../libs/audio/AudioPlaybackController';
import type { AudioRequest } from '../libs/audio/AudioRequest';

/** What the device that the application runs on can do, and does, with sound. */
class HostDeviceActionSet {
  audioPlaybackSupported(isSupported: boolean) {
    return isSupported;
  }

  audioPlaybackRequiresUserInteraction(isRequired: boolean) {
    return isRequired;
  }

  audioCaptureSupported(isSupported: boolean) {
    return isSupported;
  }

  /** Whether what the user says is being sent. */
  audioCaptureActive(isActive: boolean) {
    return isActive;
  }

  /** Plays a request, or stops what is playing. */
  audioPlaybackActive({ active, request }: { active: boolean; request?: AudioRequest }) {
    if (!active) AudioPlaybackController.stop();
    else if (request) AudioPlaybackController.play(request);
    return active;
  }
}

const HostDeviceActions = appFlux.createActions(HostDeviceActionSet, 'HostDeviceActions');
export default HostDeviceActions;
