import { uniqWith } from 'es-toolkit';
import { AudioDevice } from '../../types/AudioDevice';
import { getListedKey } from '../../types/Camera';
import { isCamera, isSameItem, type KeptItem, type SearchItem } from '../../types/SearchItem';
import { serverKeyFromItemKey } from '../../types/StoreUtils';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import ServerStore from '../ServerStore';

/**
 * What panels show, as it can be ticked in a list: the cameras with their copies in the cloud. A digital-PTZ view gives
 * way to the camera of which it is a part.
 */
export const toListedItems = (items: readonly SearchItem[]): readonly SearchItem[] =>
  uniqWith(items.map(toListedItem), isSameItem);

const toListedItem = (item: SearchItem): SearchItem =>
  isCamera(item) ? (CameraStore.getCameraByKey(getListedKey(item)) ?? item) : item;

/** What was kept, as it is listed now. While its recorder is away, a camera may be listed as its copy in the cloud alone. */
export function findListedItem({ itemType, key }: KeptItem): SearchItem | undefined {
  if (itemType === 'camera') return CameraStore.getCameraByKey(key);
  const device = AudioDeviceStore.getAudioDeviceByKey(key);
  return device && new AudioDevice(device);
}

/** Under which name an item is listed now. Who has kept it for a while may know it by an earlier one. */
export const getListedName = (item: KeptItem): string => findListedItem(item)?.name ?? item.name;

/** Whether an item is listed, or will be once its recorder is back. What is missing where there are others was deleted. */
export function isStillThere(item: KeptItem): boolean {
  const serverKey = serverKeyFromItemKey(item.key);
  return (
    findListedItem(item) !== undefined ||
    (!hasListed(item, serverKey) && ServerStore.getEnabledKeys().includes(serverKey))
  );
}

function hasListed({ itemType }: KeptItem, serverKey: string): boolean {
  const server = ServerStore.getServerByKey(serverKey);
  if (!server) return false;
  return itemType === 'camera'
    ? CameraStore.getSourceCameras(server).length > 0
    : AudioDeviceStore.getAudioDevices(server) !== undefined;
}
