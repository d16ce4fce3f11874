import { Refusal } from './Refusal';
import type { Camera } from './site/records';
import { type Visitor, visibleCameras } from './visitors';

/** The camera whose picture or stream a request asks for. */
export function findCamera(visitor: Visitor, data: URLSearchParams): Camera {
  const camera = visibleCameras(visitor).find(({ id }) => `${id}` === data.get('camera'));
  if (!camera) throw new Refusal('Unknown camera', 404);
  if (camera.disabled || camera.hasNoVideo) throw new Refusal('No video', 503);
  return camera;
}
