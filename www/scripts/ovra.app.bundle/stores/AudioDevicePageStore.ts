/*
 * Remembers the one audio device a page is to show: an action puts it in, the static getter reads
 * it back, and resetting all data recycles the store.
 */
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import AudioDevicePageActions from '../actions/AudioDevicePageActions';
import { appFlux, StoreModel } from '../libs/appFlux';

type State = { targetDevice: KZWEB2.AudioDevice | undefined };

/** Which microphone or speaker the page about one is about. */
class AudioDevicePageStoreModel extends StoreModel<State> {
  constructor() {
    super({ targetDevice: undefined });
    this.bindListeners({
      onSetTargetDevice: AudioDevicePageActions.setTargetDevice,
      recycle: ApplicationActions.resetAllData,
    });
  }

  onSetTargetDevice(targetDevice: KZWEB2.AudioDevice) {
    this.setState({ targetDevice });
  }

  static getTargetDevice(): KZWEB2.AudioDevice | undefined {
    return AudioDevicePageStore.getState().targetDevice;
  }
}

/**
 * The getter above uses this constant before its declaration, which works because it runs only
 * when called, after the module has loaded.
 */
const AudioDevicePageStore = appFlux.createStore(AudioDevicePageStoreModel, 'AudioDevicePageStore');
export default AudioDevicePageStore;
