/*
 * Drives the audio device store through the application's actions and reads the results from its
 * static getters. Each test starts from reset data, since the store is shared by the whole module.
 * The recorders get their devices from a helper that dispatches the same success action as a real
 * fetch.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import { ListSortTypes } from '../libs/SortUtils';
import { getAudioDeviceKey } from '../types/StoreUtils';
import AudioDeviceStore from './AudioDeviceStore';

beforeEach(() => ApplicationActions.resetAllData());

/** A recorder with a web service of its own and some devices, by name. The odd ones are disabled. */
function createRecorder(...names: readonly string[]) {
  const { server } = listRecorder(addService('http://site.test/'));
  // The index serves as the id, so the second name gets id "1" and is disabled.
  const devices = names.map((name, id) => new KZWEB2.AudioDevice(server, `${id}`, name, id % 2 === 0));
  ServerActions.fetchAudioDevicesSuccess(server, devices);
  return { server, devices };
}

test('the devices of all recorders come as they were listed or by name, with the disabled ones if wanted', () => {
  createRecorder('Yard', 'Attic', 'beta');
  createRecorder('Alpha');
  const names = (...options: Parameters<typeof AudioDeviceStore.getAllAudioDevices>) =>
    AudioDeviceStore.getAllAudioDevices(...options).map(({ name }) => name);
  expect(names()).toEqual(['Yard', 'Attic', 'beta', 'Alpha']);
  // "Attic" is missing because it is disabled, and "beta" comes before "Yard" because case doesn't
  // count.
  expect(names(ListSortTypes.alphabetical, true)).toEqual(['Alpha', 'beta', 'Yard']);
  expect(names(ListSortTypes.normal, true)).toEqual(['Yard', 'beta', 'Alpha']);
});

test('a device is found by its key and in a view, until the connection to its recorder is made anew', () => {
  const { server, devices } = createRecorder('Yard', 'Gate');
  const [, gate] = devices;
  // The id is a number here and the text "1" in the list, yet both must give the same key.
  const key = getAudioDeviceKey(new KZWEB2.AudioDevice(server, 1));
  // The camera is passed over for its type and 7 for being unknown; "01" is read as 1 and finds
  // the gate.
  const items = [
    new KZWEB2.ViewSlotItem(0, server, KZWEB2.Camera),
    new KZWEB2.ViewSlotItem(7, server, KZWEB2.AudioDevice),
    new KZWEB2.ViewSlotItem('01', server, KZWEB2.AudioDevice),
  ];
  const view = new KZWEB2.View('Night', null, items);
  const find = () => [AudioDeviceStore.getAudioDeviceByKey(key), AudioDeviceStore.getAudioForView(view)];
  expect(find()).toEqual([gate, gate]);

  const onChange = vi.fn();
  const unsubscribe = AudioDeviceStore.listen(onChange);
  // Without a list of enabled services nothing is dropped, so listeners must not be woken.
  ApplicationActions.resetConnection({ connectionType: 'wifi' });
  expect(onChange).not.toHaveBeenCalled();
  unsubscribe();

  ApplicationActions.resetConnection({ connectionType: 'wifi', enabledServices: [server.service] });
  expect(find()).toEqual([undefined, undefined]);
  expect(AudioDeviceStore.getAudioDevices(server)).toBeUndefined();
});
