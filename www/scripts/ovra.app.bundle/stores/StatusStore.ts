import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import StatusActions from '../actions/StatusActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { countSubscriber, type Subscription, withoutItemsOf } from '../libs/subscriptions';
import { whenLoggedOut } from './owners';

type State = {
  /** In the order in which they began. Two objects that stand for one camera have one each. */
  cameraSubscriptions: readonly Subscription<KZWEB2.Camera>[];
};

/** The cameras on the screen, whose status is to be polled. */
class StatusStoreModel extends StoreModel<State> {
  constructor() {
    super({ cameraSubscriptions: [] });
    this.bindListeners({
      onSubscribeCamera: StatusActions.subscribeCamera,
      onUnsubscribeCamera: StatusActions.unsubscribeCamera,
      recycle: ApplicationActions.resetAllData,
    });
    whenLoggedOut(this, (ownerKeys) => {
      this.setState({ cameraSubscriptions: withoutItemsOf(this.state.cameraSubscriptions, ownerKeys) });
    });
  }

  onSubscribeCamera(camera: KZWEB2.Camera) {
    this.setState({ cameraSubscriptions: countSubscriber(this.state.cameraSubscriptions, camera, 1) });
  }

  onUnsubscribeCamera(camera: KZWEB2.Camera) {
    this.setState({ cameraSubscriptions: countSubscriber(this.state.cameraSubscriptions, camera, -1) });
  }

  static getCameraSubscriptions(): readonly Subscription<KZWEB2.Camera>[] {
    return StatusStore.getState().cameraSubscriptions;
  }
}

const StatusStore = appFlux.createStore(StatusStoreModel, 'StatusStore');
export default StatusStore;
