import * as KZWEB2 from '../../../api-v2';
import { SensorActions } from '../../common/integrations/SensorActions';
import { DoorState } from '../../common/integrations/StateText';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { isSame, useStores } from '../../libs/useStores';
import { defaultDoorSort } from '../../lists/integrations/sensorOrder';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { listParts } from '../details/listParts';
import { SensorRow } from '../details/SensorRow';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;
type DoorSensorRow = ListEntry<{ sensor: Sensor }>;

/** The locks, readers and the like of a door, with what can be done with them. */
export function DoorSensorsList({ door }: { door: Sensor }) {
  const sensors = useStores(() => listDoorSensors(door), isSame);
  const items = sensors.map(
    (sensor): DoorSensorRow => ({ key: getDeviceSensorKey(sensor), content: drawRow, sensor }),
  );
  return <List id="door-sensors-list" items={items} noItems={NO_SENSORS} />;
}

const drawRow: DoorSensorRow['content'] = ({ sensor }) => (
  <SensorRow
    sensor={sensor}
    state={<DoorState item={sensor} />}
    actions={<SensorActions sensor={sensor} />}
  />
);

const NO_SENSORS = (
  <DefaultEmptyList
    header={KZ.N_('No available Sensors')}
    body={KZ.N_('There are no sensors configured for this door.')}
  />
);

/** By kind and name. A lock that belongs to no door stands for one, and is itself what can be acted on. */
export function listDoorSensors(door: Sensor): readonly Sensor[] {
  const isDoor = door.type === KZWEB2.securityIntegrationsSensorType.door;
  return [...listParts(door), ...(isDoor ? [] : [door])].sort(defaultDoorSort);
}
