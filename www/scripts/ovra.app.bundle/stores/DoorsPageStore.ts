import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import DoorsPageActions from '../actions/DoorsPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { getDeviceSensorKey } from '../types/StoreUtils';
import SecurityIntegrationsStore from './SecurityIntegrationsStore';

/** The key stays when the door goes with its recorder: the page finds it again when both return. */
type State = { targetDoor: string };

/** Which door the page about one is about. */
class DoorsPageStoreModel extends StoreModel<State> {
  constructor() {
    super({ targetDoor: '' });
    this.bindListeners({
      onSetTargetDoor: DoorsPageActions.setTargetDoor,
      recycle: ApplicationActions.resetAllData,
    });
  }

  onSetTargetDoor(door: KZWEB2.SecurityIntegrationsDeviceSensor) {
    this.setState({ targetDoor: getDeviceSensorKey(door) });
  }

  /** As its device lists it now; nothing when it doesn't. */
  static getTargetDoor(): KZWEB2.SecurityIntegrationsDeviceSensor | undefined {
    return SecurityIntegrationsStore.getSensorByKey(DoorsPageStore.getState().targetDoor);
  }
}

const DoorsPageStore = appFlux.createStore(DoorsPageStoreModel, 'DoorsPageStore');
export default DoorsPageStore;
