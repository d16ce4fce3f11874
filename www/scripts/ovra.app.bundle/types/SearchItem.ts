import { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';

/** What can be searched for recordings. */
export type SearchItem = Camera | AudioDevice;

export const isCamera = (item: SearchItem): item is Camera => !(item instanceof AudioDevice);
