import { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';
import { CameraSourceTypes } from './CameraSourceTypes';

/** What can be searched for recordings. */
export type SearchItem = Camera | AudioDevice;

export const isCamera = (item: SearchItem): item is Camera => !(item instanceof AudioDevice);

/** Whether it lies in a cloud archive, which can be searched without the recorder. */
export const isCloudCopy = (item: SearchItem): boolean =>
  isCamera(item) && item.sourceType === CameraSourceTypes.cloudArchive;

/** Tells items apart where their keys don't: a camera and a microphone of one recorder may have the same. */
export const getItemId = (item: SearchItem): string => `${isCamera(item) ? 'camera' : 'audio'} ${item.key}`;

export const isSameItem = (one: SearchItem, other: SearchItem): boolean =>
  getItemId(one) === getItemId(other);
