import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

class DoorsPageActionSet {
  /** Chooses the door that the page about one tells of. */
  setTargetDoor(door: KZWEB2.SecurityIntegrationsDeviceSensor) {
    return door;
  }
}

const DoorsPageActions = appFlux.createActions(DoorsPageActionSet, 'DoorsPageActions');
export default DoorsPageActions;
