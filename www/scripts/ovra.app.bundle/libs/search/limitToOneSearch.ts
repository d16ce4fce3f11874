import type { AudioDevice } from '../../types/AudioDevice';
import { type Camera, getListedKey, recorderCameraOf } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { isApiMethodSupported } from '../connection/ApiSupportVersions';
import { maxSearchPanelCount } from './SearchUtils';

/**
 * What one search can hold: the items of one recorder, since another one means other cameras by the same ids, as many
 * cameras as there are panels, and sound only where the web service can search it.
 */
export function limitToOneSearch(items: readonly SearchItem[]): readonly SearchItem[] {
  const recorderKey = (items.find(isCamera) ?? items[0])?.serverKey;
  const own = items.filter(({ serverKey }) => serverKey === recorderKey);
  const cameras = own.filter(isCamera).slice(0, maxSearchPanelCount());
  return own.filter((item) => (isCamera(item) ? cameras.includes(item) : canBeSearched(item)));
}

const canBeSearched = ({ source }: AudioDevice) =>
  isApiMethodSupported(source.server.service.knownVersion, 'KZWEB2.Search.getSearch (Audio)');

/**
 * Takes away from a camera, in place, all of its children but its own copies in the cloud. A recorder that is open to
 * all keeps none of those either.
 */
export function keepOwnCopies(camera: Camera): void {
  const isOpen = recorderCameraOf(camera)?.server.isPassthroughServer() ?? false;
  const isOwnCopy = (child: Camera) =>
    child.sourceType === CameraSourceTypes.cloudArchive && child.source.key === getListedKey(camera);
  camera.children = isOpen ? [] : camera.children.filter(isOwnCopy);
}
