import type { Camera } from '../../api-v2/video/Camera';

/** Whether a camera can be watched live at all. Of some, there are only recordings. */
export const isWatchable = ({ disabled, isSearchOnly }: Camera): boolean => !disabled && !isSearchOnly;
