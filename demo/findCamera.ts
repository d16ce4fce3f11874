import { cameraFormats } from '../www/scripts/api-v2/head/mediaTypes';
import { findView } from './digitalViews';
import { Refusal } from './Refusal';
import type { Camera } from './site/records';
import { type Visitor, visibleCameras } from './visitors';

/** The camera of the recorder's list that a request names. */
export function findListedCamera(visitor: Visitor, named: string | null): Camera {
  const camera = visibleCameras(visitor).find(({ id }) => `${id}` === named);
  if (!camera) throw new Refusal('Unknown camera', 404);
  return camera;
}

/** The camera or digital-PTZ view whose picture or stream a request asks for. */
export function findCamera(visitor: Visitor, data: URLSearchParams): Camera {
  const view = findView(visitor, data.get('camera'));
  const isTranscoded = !data.has('format') || data.get('format') === cameraFormats.transcodedJpeg;
  if (view && !isTranscoded) throw new Refusal('A view comes as transcoded JPEG only', 400);
  return view?.camera ?? findListedCamera(visitor, data.get('camera'));
}

/** The same, where something must come from it now. */
export function findSendingCamera(visitor: Visitor, data: URLSearchParams): Camera {
  const camera = findCamera(visitor, data);
  if (camera.disabled || camera.hasNoVideo) throw new Refusal('No video', 503);
  return camera;
}
