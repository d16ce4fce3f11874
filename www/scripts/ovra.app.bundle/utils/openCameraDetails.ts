import ApplicationActions from '../actions/ApplicationActions';
import CameraDetailsPageActions from '../actions/CameraDetailsPageActions';
import { PageTypes } from '../libs/PageTypes';
import { type Camera, recorderCameraOf } from '../types/Camera';
import { getCameraKey } from '../types/StoreUtils';

/** Leads to the page that tells all of a camera. A digital-PTZ view has none of its own, so its camera counts. */
export function openCameraDetails(camera: Camera): void {
  const source = recorderCameraOf(camera);
  CameraDetailsPageActions.setTargetCameraKey(source ? getCameraKey(source.sourceCamera) : camera.key);
  ApplicationActions.changePage(PageTypes.cameraDetails);
}
