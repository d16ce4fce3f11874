import type { FrameSize } from '../../libs/search/Metadata';
import type { StillAddress } from '../../libs/video/loadStill';
import type { Camera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import SearchStore from '../SearchStore';

/** Where the picture lies that a searched camera, or a copy of it, has recorded at a time. */
export function findStill(camera: Camera, time: Date, size: FrameSize): StillAddress | undefined {
  const { width, height, quality } = size;
  const url = SearchStore.getUrlForFrameAtTime(camera, time, width, height, quality);
  return url ? { url, isInCloud: camera.sourceType === CameraSourceTypes.cloudArchive } : undefined;
}
