import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

class AudioDevicePageActionSet {
  /** Chooses the microphone or speaker that the page tells of. */
  setTargetDevice(device: KZWEB2.AudioDevice) {
    return device;
  }
}

const AudioDevicePageActions = appFlux.createActions(AudioDevicePageActionSet, 'AudioDevicePageActions');
export default AudioDevicePageActions;
