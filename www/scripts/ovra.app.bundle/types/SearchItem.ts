import type { AudioDevice } from './AudioDevice';
import { type Camera, withoutCopyMark } from './Camera';
import { CameraSourceTypes } from './CameraSourceTypes';

/** What can be searched for recordings. */
export type SearchItem = Camera | AudioDevice;

/** What is kept of an item, by which the lists have it again: its recorder may be away for a while, or have renamed it. */
export type KeptItem = Pick<SearchItem, 'itemType' | 'key' | 'name'>;

/** A copy in the cloud stands in for its camera until the recorder is there, so the camera is meant. */
export const keepItem = ({ itemType, key, name }: KeptItem): KeptItem => ({
  itemType,
  key: withoutCopyMark(key),
  name,
});

export const isCamera = (item: SearchItem): item is Camera => item.itemType === 'camera';

/** Whether it lies in a cloud archive, which can be searched without the recorder. */
export const isCloudCopy = (item: SearchItem): boolean =>
  isCamera(item) && item.sourceType === CameraSourceTypes.cloudArchive;

/** Tells items apart where their keys don't: a camera and a microphone of one recorder may have the same. */
export const getItemId = ({ itemType, key }: KeptItem): string => `${itemType} ${key}`;

export const isSameItem = (one: KeptItem, other: KeptItem): boolean => getItemId(one) === getItemId(other);
