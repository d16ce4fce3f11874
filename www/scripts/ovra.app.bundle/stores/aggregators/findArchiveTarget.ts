import { type ArchiveTarget, isSearchable } from '../../types/ArchiveTarget';
import type { Camera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import ArchiveStore from '../ArchiveStore';

/** The cloud that can be searched for copies of some items, if there is one: that of the first copy. */
export function findArchiveTarget(items: readonly SearchItem[]): ArchiveTarget | undefined {
  const cameras = items.flatMap((item) => (isCamera(item) ? [item, ...item.children] : []));
  return cameras.map(targetOf).find((target) => target && isSearchable(target));
}

const targetOf = (camera: Camera) =>
  camera.sourceType === CameraSourceTypes.cloudArchive
    ? ArchiveStore.getTargetForArchiveCamera(camera.source)
    : undefined;
