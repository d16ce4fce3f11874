import { type Camera, recorderCameraOf } from '../../types/Camera';
import ServiceStore from '../ServiceStore';

/** Whether a camera's web service is an older one, which plays a search by itself. */
export function isLegacySearch(camera: Camera): boolean {
  const source = recorderCameraOf(camera);
  if (!source) return false;
  return !ServiceStore.apiMethodSupported(source.server.service, 'KZWEB2.ServerConfig.getArchiveTargets');
}
