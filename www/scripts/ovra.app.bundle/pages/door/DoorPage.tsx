/*
 * Shows the door that DoorsPageStore holds as its target. SensorPage gets the getter, the panel
 * group for the cameras and the texts for a door that is gone. It hands the door to the function
 * inside, which draws the summary above the sensor list.
 */
import { DoorState } from '../../common/integrations/StateText';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import DoorsPageStore from '../../stores/DoorsPageStore';
import { SensorPage } from '../details/SensorPage';
import { Summary } from '../details/Summary';
import { DoorSensorsList } from './DoorSensorsList';

const MISSING = { title: KZ.N_('Door'), text: KZ.N_('This door is not available') };

/** A door, with the cameras around it and all that belongs to it. */
export const DoorPage = () => (
  <SensorPage
    pageName="door-page"
    panelGroupId={PanelGroupTypes.doorAssociations}
    getSensor={DoorsPageStore.getTargetDoor}
    missing={MISSING}
  >
    {(door) => (
      <>
        <Summary lines={[door.name, <DoorState key="state" item={door} />]} />
        <DoorSensorsList door={door} />
      </>
    )}
  </SensorPage>
);
