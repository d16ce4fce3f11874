import { Camera, isSameCamera, recorderCameraOf } from '../../types/Camera';
import CameraStore from '../CameraStore';

/**
 * What a panel shows, as its recorder lists it now: nothing when the recorder no longer has it, and the very same record
 * where there is nothing new.
 */
export function asListedNow(shown: Camera): Camera | undefined {
  const source = recorderCameraOf(shown);
  if (!source || source !== source.sourceCamera) return shown;
  const listed = CameraStore.getCameraByKey(shown.key);
  // A cloud copy may be known of a camera that isn't listed. Nothing live comes of it.
  if (!listed || !recorderCameraOf(listed))
    return CameraStore.getSourceCameras(source.server).length > 0 ? undefined : shown;
  const { children } = shown;
  const camera = children.length > 0 && listed.source ? new Camera(listed.source, children) : listed;
  return isSameCamera(camera, shown) ? shown : camera;
}
