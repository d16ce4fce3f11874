/*
 * Keeps a list of audio devices for each recorder and finds single devices in it by id, by key or
 * through a view. A fetch replaces the list of its recorder and leaves the others alone. The
 * static getters read the current state, and the joint list of all recorders is computed outside
 * the class and remembered.
 */
import * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions, { type FetchedAudioDevices } from '../actions/ServerActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { type ListSortType, sortItems } from '../libs/SortUtils';
import { getAudioDeviceKey, getServerKey, serverKeyFromAudioDeviceKey } from '../types/StoreUtils';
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
    // Drops the lists of recorders whose connection is made anew, so that no outdated device is
    // found.
    forgetWithOwner(this, 'audioDevices');
  }

  onFetchAudioDevicesSuccess({ server, audioDevices }: FetchedAudioDevices) {
    // The outer record is copied, not altered, since the remembered joint list depends on getting
    // a new object after a change. A recorder that lists again keeps its place in the order.
    this.setState({ audioDevices: { ...this.state.audioDevices, [getServerKey(server)]: audioDevices } });
  }

  /** Nothing before the recorder has listed its devices. */
  static getAudioDevices(server: KZWEB2.Server): readonly KZWEB2.AudioDevice[] | undefined {
    return AudioDeviceStore.getState().audioDevices[getServerKey(server)];
  }

  /** Those of every recorder: the very same list until a recorder has listed its devices anew. */
  static getAllAudioDevices(sort?: ListSortType, filterDisabled = false): readonly KZWEB2.AudioDevice[] {
    return listAll(AudioDeviceStore.getState().audioDevices, sort, filterDisabled);
  }

  static getAudioDevice(server: KZWEB2.Server, id: ItemId): KZWEB2.AudioDevice | undefined {
    return findById(AudioDeviceStore.getAudioDevices(server) ?? [], id);
  }

  static getAudioDeviceByKey(key: string): KZWEB2.AudioDevice | undefined {
    // The device key contains the server key, so only the list of that one recorder has to be
    // searched.
    const devices = AudioDeviceStore.getState().audioDevices[serverKeyFromAudioDeviceKey(key)];
    return devices?.find((device) => getAudioDeviceKey(device) === key);
  }

  /** The first device of a recorder's view that is known. */
  static getAudioForView({ items }: KZWEB2.View): KZWEB2.AudioDevice | undefined {
    for (const { type, id, serverInstance } of items) {
      if (type !== KZWEB2.AudioDevice || !serverInstance) continue;
      // A view may write the id with leading zeros: "01" becomes 1.
      const device = AudioDeviceStore.getAudioDevice(serverInstance, Number.parseInt(`${id}`, 10));
      if (device) return device;
    }
    return undefined;
  }
}

const AudioDeviceStore = appFlux.createStore(AudioDeviceStoreModel, 'AudioDeviceStore');
export default AudioDeviceStore;

const listAll = memoiseLast(
  (audioDevices: State['audioDevices'], sort?: ListSortType, filterDisabled?: boolean) => {
    const devices = Object.values(audioDevices).flat();
    const listed = filterDisabled ? devices.filter(({ enabled }) => enabled) : devices;
    // Devices of the same name are ordered by their recorder and then by its web service.
    return sortItems(listed, ['name', 'server.name', 'server.service.name'], sort);
  },
);
