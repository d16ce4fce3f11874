import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions, { type FetchedAudioDevices } from '../actions/ServerActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { getServerKey } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';

type State = {
  /** By server key. */
  audioDevices: Readonly<Record<string, readonly KZWEB2.AudioDevice[]>>;
};

/** The microphones and speakers of every recorder that has been asked for them. */
class AudioDeviceStoreModel extends StoreModel<State> {
  constructor() {
    super({ audioDevices: {} });
    this.bindListeners({
      onFetchAudioDevicesSuccess: ServerActions.fetchAudioDevicesSuccess,
      recycle: ApplicationActions.resetAllData,
    });
    forgetWithOwner(this, 'audioDevices');
  }

  onFetchAudioDevicesSuccess({ server, audioDevices }: FetchedAudioDevices) {
    this.setState({ audioDevices: { ...this.state.audioDevices, [getServerKey(server)]: audioDevices } });
  }

  static getAudioDevice(server: KZWEB2.Server, id: ItemId): KZWEB2.AudioDevice | undefined {
    return findById(AudioDeviceStore.getState().audioDevices[getServerKey(server)] ?? [], id);
  }
}

const AudioDeviceStore = appFlux.createStore(AudioDeviceStoreModel, 'AudioDeviceStore');
export default AudioDeviceStore;
