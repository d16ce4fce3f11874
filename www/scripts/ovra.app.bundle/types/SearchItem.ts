import type { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';

/** What can be searched for recordings. */
export type SearchItem = Camera | AudioDevice;
