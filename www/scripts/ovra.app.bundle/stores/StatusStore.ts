import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import StatusActions from '../actions/StatusActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { countSubscribers, type Subscription, withoutItemsOf } from '../libs/subscriptions';
import { getTriggerKey } from '../types/StoreUtils';
import { whenLoggedOut } from './owners';

type State = {
  /** In the order in which they began. Two objects that stand for one camera have one each. */
  cameraSubscriptions: readonly Subscription<KZWEB2.Camera>[];
  /** One for each trigger. It outlives the connection to the recorder, as do the components that hold it. */
  triggerSubscriptions: readonly Subscription<KZWEB2.Trigger>[];
  /** The first panel of the live scroll view that is on the screen. */
  startIndex: number;
  /** All of them. */
  visiblePanels: readonly number[];
};

/**
 * What the screen shows: cameras and soft triggers, whose status is to be polled, and a part of the live scroll view. It changes with
 * every row that scrolls by, so the items themselves are elsewhere.
 */
class StatusStoreModel extends StoreModel<State> {
  constructor() {
    super({ cameraSubscriptions: [], triggerSubscriptions: [], startIndex: 0, visiblePanels: [] });
    this.bindListeners({
      onSubscribeCamera: StatusActions.subscribeCamera,
      onUnsubscribeCamera: StatusActions.unsubscribeCamera,
      onSubscribeToTriggerUpdates: SoftTriggerActions.subscribeToTriggerUpdates,
      onUnsubscribeFromTriggerUpdates: SoftTriggerActions.unsubscribeFromTriggerUpdates,
      onSetStartIndex: StatusActions.setStartIndex,
      onSetVisiblePanels: StatusActions.setVisiblePanels,
      recycle: ApplicationActions.resetAllData,
    });
    whenLoggedOut(this, (ownerKeys) => {
      this.setState({ cameraSubscriptions: withoutItemsOf(this.state.cameraSubscriptions, ownerKeys) });
    });
  }

  onSubscribeCamera(camera: KZWEB2.Camera) {
    this.setState({ cameraSubscriptions: countSubscribers(this.state.cameraSubscriptions, [camera], 1) });
  }

  onUnsubscribeCamera(camera: KZWEB2.Camera) {
    this.setState({ cameraSubscriptions: countSubscribers(this.state.cameraSubscriptions, [camera], -1) });
  }

  onSubscribeToTriggerUpdates(triggers: readonly KZWEB2.Trigger[]) {
    this.#countTriggers(triggers, 1);
  }

  onUnsubscribeFromTriggerUpdates(triggers: readonly KZWEB2.Trigger[]) {
    this.#countTriggers(triggers, -1);
  }

  #countTriggers(triggers: readonly KZWEB2.Trigger[], change: 1 | -1) {
    const { triggerSubscriptions } = this.state;
    this.setState({
      triggerSubscriptions: countSubscribers(triggerSubscriptions, triggers, change, getTriggerKey),
    });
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
