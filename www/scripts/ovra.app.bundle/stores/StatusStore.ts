import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import StatusActions from '../actions/StatusActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { countSubscriber, type Subscription, withoutItemsOf } from '../libs/subscriptions';
import { whenLoggedOut } from './owners';

type State = {
  /** In the order in which they began. Two objects that stand for one camera have one each. */
  cameraSubscriptions: readonly Subscription<KZWEB2.Camera>[];
  /** The first panel of the live scroll view that is on the screen. */
  startIndex: number;
  /** All of them. */
  visiblePanels: readonly number[];
};

/** What the screen shows: cameras, whose status is to be polled, and a part of the live scroll view. */
class StatusStoreModel extends StoreModel<State> {
  constructor() {
    super({ cameraSubscriptions: [], startIndex: 0, visiblePanels: [] });
    this.bindListeners({
      onSubscribeCamera: StatusActions.subscribeCamera,
      onUnsubscribeCamera: StatusActions.unsubscribeCamera,
      onSetStartIndex: StatusActions.setStartIndex,
      onSetVisiblePanels: StatusActions.setVisiblePanels,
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

  onSetStartIndex(startIndex: number) {
    this.setState({ startIndex });
  }

  onSetVisiblePanels(visiblePanels: readonly number[]) {
    this.setState({ visiblePanels });
  }

  static getCameraSubscriptions(): readonly Subscription<KZWEB2.Camera>[] {
    return StatusStore.getState().cameraSubscriptions;
  }

  static getStartIndex(): number {
    return StatusStore.getState().startIndex;
  }

  static getVisiblePanels(): readonly number[] {
    return StatusStore.getState().visiblePanels;
  }
}

const StatusStore = appFlux.createStore(StatusStoreModel, 'StatusStore');
export default StatusStore;
