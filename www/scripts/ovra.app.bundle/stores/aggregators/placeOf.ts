import * as KZWEB2 from '../../../api-v2';
import AudioDeviceStore from '../AudioDeviceStore';
import { follow } from './follow';

type Placed = KZWEB2.SecurityIntegrationsDeviceSensor | { readonly server: KZWEB2.Server };

/** Where something belongs: the names of its web service and its recorder, and that of the device of a sensor. */
export const placeOf = (item: Placed): readonly string[] => {
  if (item instanceof KZWEB2.SecurityIntegrationsDeviceSensor)
    return [...placeOf(item.device), follow(item.device).name];
  return [follow(item.server.service).name, follow(item.server).name];
};

/**
 * The name of a microphone or speaker. If there are some of that name in other places, it begins with what tells this place from
 * them: where there is little room, the end is cut off.
 */
export function nameInPlace(device: KZWEB2.AudioDevice): string {
  const namesakes = AudioDeviceStore.getAllAudioDevices().filter(({ name }) => name === device.name);
  const places = namesakes.map(placeOf);
  const telling = placeOf(device).filter((part, index) => places.some((place) => place[index] !== part));
  return [...telling, device.name].join(' - ');
}
