import { isEmptyObject, pickBy } from 'es-toolkit';
import CameraActions, { type OsdWish } from '../../actions/CameraActions';
import { appFlux } from '../../libs/appFlux';
import { cameraToOsd, osdToCameraOsdInfo } from '../../libs/video/osdConversions';
import CameraStore from '../../stores/CameraStore';
import { Camera } from '../../types/Camera';

/**
 * Finds out what the user has changed of a camera's on-screen text. The application doesn't know all of the settings,
 * so it may write only what differs from the record that the user saw.
 */
export class OsdManager {
  readonly cleanup = appFlux.listenTo(CameraActions.setOsdInfo, ({ camera, osd }: OsdWish) => {
    const shown = osdToCameraOsdInfo(CameraStore.getOsdForCamera(new Camera(camera)) ?? cameraToOsd(camera));
    const values = pickBy(osdToCameraOsdInfo(osd), (value, name) => value !== shown[name]);
    if (!isEmptyObject(values)) CameraActions.changeOsdInfo.defer({ camera, values });
  });
}
