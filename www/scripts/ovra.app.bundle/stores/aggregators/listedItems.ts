import { uniqWith } from 'es-toolkit';
import { getListedKey } from '../../types/Camera';
import { isCamera, isSameItem, type SearchItem } from '../../types/SearchItem';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';

/**
 * What panels show, as it can be ticked in a list: the cameras with their copies in the cloud. A digital-PTZ view gives
 * way to the camera of which it is a part.
 */
export const toListedItems = (items: readonly SearchItem[]): readonly SearchItem[] =>
  uniqWith(items.map(toListedItem), isSameItem);

/** Under which name an item is listed now. Who has kept it for a while may know it by an earlier one. */
export const getListedName = (item: SearchItem): string =>
  (isCamera(item)
    ? CameraStore.getCameraByKey(getListedKey(item))
    : AudioDeviceStore.getAudioDeviceByKey(item.key)
  )?.name ?? item.name;

const toListedItem = (item: SearchItem): SearchItem =>
  isCamera(item) ? (CameraStore.getCameraByKey(getListedKey(item)) ?? item) : item;
