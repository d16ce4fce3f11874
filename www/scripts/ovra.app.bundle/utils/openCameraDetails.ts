import ApplicationActions from '../actions/ApplicationActions';
import CameraDetailsPageActions from '../actions/CameraDetailsPageActions';
import { PageTypes } from '../libs/PageTypes';
import { type Camera, getListedKey } from '../types/Camera';

/** Leads to the page that tells all of a camera. A digital-PTZ view has none of its own, so its camera counts. */
export function openCameraDetails(camera: Camera): void {
  CameraDetailsPageActions.setTargetCameraKey(getListedKey(camera));
  ApplicationActions.changePage(PageTypes.cameraDetails);
}
