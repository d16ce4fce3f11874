/*
 * Turns a camera into a tree row by weighing video loss, format support and the right to steer.
 * Loss outranks the others for the picture, while the look gathers all that hold.
 */
import { digitalPtzTypes } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';
import { _ } from '../core/texts';
import type { GlyphName } from '../kit/glyph';
import type { TreeRow } from '../kit/tree/TreeRow';
import { hasSupportedCameraFormats } from '../state/hasSupportedCameraFormats';
import { may } from '../state/rights';
import { hasVideo } from './hasVideo';
import { keyOf } from './keyOf';

/** A camera as a row of a tree: it tells what the camera can do, and is marked while a panel shows it. */
export function cameraRow(camera: Camera): TreeRow<Camera> {
  const { name, server } = camera;
  const isLost = !hasVideo(camera);
  const isSupported = hasSupportedCameraFormats(camera);
  const canBeSteered = camera.ptz && may('steer', server);
  // Whatever holds adds its key to the row's look: a lost, steerable camera with supported formats
  // gets 'selection Camera camera-ptz camera-loss'.
  const looks = {
    'camera-ptz': canBeSteered,
    'camera-loss': isLost,
    'camera-unsupported': !isSupported,
  };
  // Only format support decides about the cargo, so a camera without video keeps it.
  return {
    key: keyOf(camera),
    name,
    item: camera,
    picture: isLost ? 'videocam_off' : pictureOf(camera, isSupported, canBeSteered),
    note: isLost ? `- (${_('Video Loss')})` : undefined,
    look: ['selection', 'Camera', ...Object.entries(looks).flatMap(([look, has]) => (has ? look : []))].join(
      ' ',
    ),
    marks: [keyOf(camera)],
    cargo: isSupported ? { kind: 'camera', camera } : undefined,
  };
}

/**
 * The first match wins: a steerable camera with dewarp views gets 'pan_tilt_zoom', not
 * 'fisheye_camera'.
 */
function pictureOf(
  { digitalPtzTypes: views }: Camera,
  isSupported: boolean,
  canBeSteered: boolean,
): GlyphName {
  if (!isSupported) return 'videocam_error';
  if (canBeSteered) return 'pan_tilt_zoom';
  return views.includes(digitalPtzTypes.dewarp) ? 'fisheye_camera' : 'videocam';
}
