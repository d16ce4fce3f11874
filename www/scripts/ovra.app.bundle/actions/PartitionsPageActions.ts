import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

class PartitionsPageActionSet {
  /** Chooses what the page about a partition, or the one about a zone, tells of. */
  setTargetSensor(sensor: KZWEB2.SecurityIntegrationsDeviceSensor) {
    return sensor;
  }
}

const PartitionsPageActions = appFlux.createActions(PartitionsPageActionSet, 'PartitionsPageActions');
export default PartitionsPageActions;
