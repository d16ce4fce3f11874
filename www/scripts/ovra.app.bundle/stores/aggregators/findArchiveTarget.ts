import type { ArchiveTarget } from '../../types/ArchiveTarget';
import { AudioDevice } from '../../types/AudioDevice';
import type { Camera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import ArchiveStore from '../ArchiveStore';

/** The cloud that has copies of what is searched, if there is one: that of the first item with a copy. */
export function findArchiveTarget(items: readonly (Camera | AudioDevice)[]): ArchiveTarget | undefined {
  for (const item of items) {
    const target = item instanceof AudioDevice ? undefined : (targetOf(item) ?? targetOf(findCopy(item)));
    if (target) return target;
  }
  return undefined;
}

const isCopy = ({ sourceType }: Camera) => sourceType === CameraSourceTypes.cloudArchive;
const findCopy = ({ children }: Camera) => children.find(isCopy);
const targetOf = (camera?: Camera) =>
  camera?.sourceType === CameraSourceTypes.cloudArchive
    ? ArchiveStore.getTargetForArchiveCamera(camera.source)
    : undefined;
