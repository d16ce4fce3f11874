import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import PartitionsPageActions from '../actions/PartitionsPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { sensorIsZone } from '../libs/securityIntegrations/SecurityIntegrationsUtils';
import { getDeviceSensorKey } from '../types/StoreUtils';
import SecurityIntegrationsStore from './SecurityIntegrationsStore';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** Keys, as in `DoorsPageStore`. There are two of them, so that the way back from a zone leads to its partition. */
type State = { targetPartition: string; targetZone: string };

/** Which partition and which zone the pages about one are about. */
class PartitionsPageStoreModel extends StoreModel<State> {
  constructor() {
    super({ targetPartition: '', targetZone: '' });
    this.bindListeners({
      onSetTargetSensor: PartitionsPageActions.setTargetSensor,
      recycle: ApplicationActions.resetAllData,
    });
  }

  onSetTargetSensor(sensor: Sensor) {
    const key = getDeviceSensorKey(sensor);
    this.setState(sensorIsZone(sensor) ? { targetZone: key } : { targetPartition: key });
  }

  /** As its device lists it now; nothing when it doesn't. */
  static getTargetPartition(): Sensor | undefined {
    return SecurityIntegrationsStore.getSensorByKey(PartitionsPageStore.getState().targetPartition);
  }

  static getTargetZone(): Sensor | undefined {
    return SecurityIntegrationsStore.getSensorByKey(PartitionsPageStore.getState().targetZone);
  }
}

const PartitionsPageStore = appFlux.createStore(PartitionsPageStoreModel, 'PartitionsPageStore');
export default PartitionsPageStore;
