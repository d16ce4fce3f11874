import type { ROI } from '@brinmoor/renderer';
import { hasDigitalPtzType, isDigitalPtz, isMechanicalPtz } from '../../libs/video/CameraUtils';
import { isRoiActive } from '../../libs/video/PanelGroupUtils';
import type { Camera } from '../../types/Camera';
import { digitalPtzTypes } from '../../types/PtzTypes';

/** What the user may do with the camera in focus. */
export type FocusRights = { steer: boolean; saveImage: boolean; push: boolean };

const { normal, dewarp, panorama, dualView } = digitalPtzTypes;

/** What the tool bar offers for the camera in focus, in its order. Digital-PTZ views need no right. */
export function getFocusItems(camera: Camera, rights: FocusRights) {
  const canSteer = rights.steer && isMechanicalPtz(camera);
  const offered = camera.getDigitalPtzTypes();
  const items = {
    ptz: canSteer,
    dewarp: offered.includes(dewarp),
    panorama: offered.includes(panorama),
    dualView: offered.includes(dualView),
    ptzPresets: canSteer || hasDigitalPtzType(camera),
    shareFrame: rights.saveImage,
    videoPush: rights.push,
    cameraDetails: true,
  };
  return (Object.keys(items) as (keyof typeof items)[]).filter((item) => items[item]);
}

/** Whether the camera would go to a preset now. One with a motor does so while the pad is there. */
export const canRecallPresets = (camera: Camera, rights: FocusRights, isPadShown: boolean): boolean =>
  rights.steer && isMechanicalPtz(camera)
    ? isPadShown
    : camera.isPTZ() && !camera.getDigitalPtzTypes().includes(normal);

/** Whether the focus brings the pad along. It doesn't where the user has enlarged a part of the picture. */
export const startsWithPad = (camera: Camera, rights: FocusRights, roi?: ROI): boolean =>
  rights.steer && (isMechanicalPtz(camera) || isDigitalPtz(camera)) && !isRoiActive(roi);
