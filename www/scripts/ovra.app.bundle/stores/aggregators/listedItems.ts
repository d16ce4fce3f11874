import { uniqBy } from 'es-toolkit';
import { AudioDevice } from '../../types/AudioDevice';
import { getListedKey } from '../../types/Camera';
import type { SearchItem } from '../../types/SearchItem';
import CameraStore from '../CameraStore';

/**
 * What panels show, as it can be ticked in a list: the cameras with their copies in the cloud. A digital-PTZ view gives
 * way to the camera of which it is a part.
 */
export const toListedItems = (items: readonly SearchItem[]): readonly SearchItem[] =>
  uniqBy(items.map(toListedItem), ({ key }) => key);

const toListedItem = (item: SearchItem): SearchItem =>
  item instanceof AudioDevice ? item : (CameraStore.getCameraByKey(getListedKey(item)) ?? item);
