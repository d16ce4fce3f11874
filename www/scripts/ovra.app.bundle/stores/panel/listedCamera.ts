import type * as KZWEB2 from '../../../api-v2';
import { Camera, isSameCamera, recorderCameraOf } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';

/** Gives what a recorder lists now in place of a camera that it has listed before. */
type Find = (source: KZWEB2.Camera) => KZWEB2.Camera | undefined;

/** A panel with its camera as that is listed now. It is the very same record where there is nothing new. */
export function asListedNow(shown: LiveCamera, find: Find): LiveCamera {
  const camera = renew(shown.camera, find);
  const digitalPtzSource = shown.digitalPtzSource && renew(shown.digitalPtzSource, find);
  if (camera === shown.camera && digitalPtzSource === shown.digitalPtzSource) return shown;
  return { ...shown, camera, ...(digitalPtzSource && { digitalPtzSource }) };
}

function renew(camera: Camera, find: Find): Camera {
  const source = recorderCameraOf(camera);
  const listed = source && find(source.sourceCamera);
  if (!listed) return camera;
  const isView = source !== source.sourceCamera;
  // No list has a digital-PTZ view, which follows the camera of which it is a part.
  if (isView) Object.assign(source, { sourceCamera: listed, name: listed.name });
  const renewed = new Camera(
    isView ? source : listed,
    camera.children.map((child) => renew(child, find)),
  );
  return isSameCamera(renewed, camera) ? camera : renewed;
}
