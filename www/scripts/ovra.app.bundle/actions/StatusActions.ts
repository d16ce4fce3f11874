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

  /** Tells which panel of the live scroll view is the first on the screen. */
  setStartIndex(index: number) {
    return index;
  }

  /** Tells which panels of the live scroll view are on the screen. */
  setVisiblePanels(indices: readonly number[]) {
    return indices;
  }
}

const StatusActions = appFlux.createActions(StatusActionSet, 'StatusActions');
export default StatusActions;
