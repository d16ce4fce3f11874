import { appFlux } from '../libs/appFlux';

class CameraDetailsPageActionSet {
  /** Chooses the camera that the page tells of. */
  setTargetCameraKey(cameraKey: string) {
    return cameraKey;
  }
}

const CameraDetailsPageActions = appFlux.createActions(
  CameraDetailsPageActionSet,
  'CameraDetailsPageActions',
);
export default CameraDetailsPageActions;
