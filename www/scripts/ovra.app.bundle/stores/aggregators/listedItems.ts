import { uniqWith } from 'es-toolkit';
import { getListedKey } from '../../types/Camera';
import { isCamera, isSameItem, type SearchItem } from '../../types/SearchItem';
import CameraStore from '../CameraStore';

/**
 * What panels show, as it can be ticked in a list: the cameras with their copies in the cloud. A digital-PTZ view gives
 * way to the camera of which it is a part.
 */
export const toListedItems = (items: readonly SearchItem[]): readonly SearchItem[] =>
  uniqWith(items.map(toListedItem), isSameItem);

const toListedItem = (item: SearchItem): SearchItem =>
  isCamera(item) ? (CameraStore.getCameraByKey(getListedKey(item)) ?? item) : item;
