import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

/** How the screen says whose motion and video loss it wants to know. */
class StatusActionSet {
  /** Has the status of a camera polled, until as many have unsubscribed as have subscribed. */
  subscribeCamera(camera: KZWEB2.Camera) {
    return camera;
  }

  unsubscribeCamera(camera: KZWEB2.Camera) {
    return camera;
  }
}

const StatusActions = appFlux.createActions(StatusActionSet, 'StatusActions');
export default StatusActions;
