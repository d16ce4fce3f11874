import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions, { type ServerLogin } from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import StatusActions from '../actions/StatusActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { getServerKey, getServiceKey } from '../libs/StoreUtils';
import { countSubscriber, type Subscription, withoutItemsOf } from '../libs/subscriptions';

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
      onDisableServer: ServerActions.disableServer,
      onPerformLogout: ServerActions.performLogout,
      onLeaveService: ServiceActions.disableService,
      recycle: ApplicationActions.resetAllData,
    });
    this.bindListeners({ onLeaveService: ServiceActions.deleteService });
  }

  onSubscribeCamera(camera: KZWEB2.Camera) {
    this.updateState({ cameraSubscriptions: countSubscriber(this.state.cameraSubscriptions, camera, 1) });
  }

  onUnsubscribeCamera(camera: KZWEB2.Camera) {
    this.updateState({ cameraSubscriptions: countSubscriber(this.state.cameraSubscriptions, camera, -1) });
  }

  onDisableServer(server: KZWEB2.Server) {
    this.#remove(getServerKey(server));
  }

  onPerformLogout({ server }: ServerLogin) {
    this.#remove(getServerKey(server));
  }

  onLeaveService(service: KZWEB2.Service) {
    this.#remove(getServiceKey(service));
  }

  #remove(ownerKey: string) {
    this.setState({ cameraSubscriptions: withoutItemsOf(this.state.cameraSubscriptions, ownerKey) });
  }

  static getCameraSubscriptions(): readonly Subscription<KZWEB2.Camera>[] {
    return StatusStore.getState().cameraSubscriptions;
  }
}

const StatusStore = appFlux.createStore(StatusStoreModel, 'StatusStore');
export default StatusStore;
