import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PartitionsPageActions from '../../actions/PartitionsPageActions';
import { PartitionActions } from '../../common/integrations/PartitionActions';
import { SecurityIntegrationIcon } from '../../common/integrations/SecurityIntegrationIcon';
import { StateText } from '../../common/integrations/StateText';
import { ZoneActions } from '../../common/integrations/ZoneActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListItem } from '../../common/list/ListItem';
import { useOpenOnlyRow } from '../../common/list/listState';
import { ParentListItem } from '../../common/list/ParentListItem';
import { PageTypes } from '../../libs/PageTypes';
import { sensorIsZone } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { isSame, useStores } from '../../libs/useStores';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { listParts } from '../details/listParts';
import { SensorRow } from '../details/SensorRow';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;
type PartitionRow = ListEntry<{ sensor: Sensor }>;

const LIST_ID = 'partition-zones-list';

/** A partition, which can be armed and disarmed, and its zones. */
export function PartitionSensorsList({ partition }: { partition: Sensor }) {
  const zones = useStores(() => listParts(partition).filter(sensorIsZone), isSame);
  const key = getDeviceSensorKey(partition);
  const zonesKey = `zones of ${key}`;
  useOpenOnlyRow(LIST_ID, [zonesKey]);
  const items = [
    { key, content: drawPartition, sensor: partition },
    {
      key: zonesKey,
      content: drawZonesHeader,
      children: zones.map(
        (zone): PartitionRow => ({ key: getDeviceSensorKey(zone), content: drawZone, sensor: zone }),
      ),
    },
  ];
  return <List id={LIST_ID} items={items} />;
}

/** Its name is the page's title. */
const drawPartition: PartitionRow['content'] = ({ sensor }) => (
  <ListItem
    left={<SecurityIntegrationIcon sensor={sensor} />}
    lines={[<StateText key="state" item={sensor} />]}
    actions={<PartitionActions partition={sensor} />}
  />
);

const drawZonesHeader: ListEntry['content'] = ({ key }, listId) => (
  <ParentListItem id={key} listId={listId} lines={[KZ._('Zones')]} />
);

const drawZone: PartitionRow['content'] = ({ sensor }) => (
  <SensorRow sensor={sensor} actions={<ZoneActions zone={sensor} />} onTap={() => openZone(sensor)} />
);

function openZone(zone: Sensor): void {
  PartitionsPageActions.setTargetSensor(zone);
  ApplicationActions.changePage(PageTypes.zone);
}
