import { viewField } from '../camera/digitalPtz';
import { ptzTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, readConfirmation } from '../request/call';
import type { Camera, View, ViewCameraInfo } from '../video';

export function applyDigitalPtzSettingsForSlot(
  view: View,
  callback: Callback<[Camera]>,
  slot: number,
  camera: Camera,
): void {
  const refuse = (errorText: string) => callback(new ResponseStatus(false, errorText));
  const panel = view.cameras[slot];
  if (!panel?.digitalPtzType || !panel.serverInstance) {
    refuse('This view slot does not support digital PTZ.');
    return;
  }
  const misfit = findMisfit(camera, panel);
  if (misfit) {
    refuse(misfit);
    return;
  }
  const { service, sessionId } = panel.serverInstance;
  const data = { s: sessionId, ptz: camera.id, folder: view.folder?.name, slot, ...viewField(view) };
  const report: Callback = (status) => callback(status, camera);
  call(service, { path: urls.digitalPtz, data }, report, readConfirmation);
}

/** Why a camera can't take the settings of a panel, if it can't. */
function findMisfit(camera: Camera, panel: ViewCameraInfo): string | undefined {
  if (camera.ptzType !== ptzTypes.digital) return 'The provided camera is not a digital PTZ camera.';
  if (`${camera.sourceCamera.id}` !== `${panel.camera}`) {
    return 'The provided digital PTZ camera is not derived from the camera for this slot.';
  }
  if (camera.digitalPtzType !== panel.digitalPtzType) {
    return 'The provided digital PTZ camera is not the correct type for this slot.';
  }
  return undefined;
}
