import { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';

/** What can be searched for recordings. */
export type SearchItem = Camera | AudioDevice;

export const isCamera = (item: SearchItem): item is Camera => !(item instanceof AudioDevice);

/** A camera and a microphone of one recorder may have the same id, and so the same key. */
export const isSameItem = (one: SearchItem, other: SearchItem): boolean =>
  one.key === other.key && isCamera(one) === isCamera(other);
