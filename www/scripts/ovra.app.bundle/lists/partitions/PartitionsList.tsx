/*
 * Shows partitions as rows with their zones as child rows, and keeps them in step with the stores.
 * getPartitions gives the entries for the user's choice and sort, filterPartition narrows them by
 * text, and toRow makes rows of what is left. Whether the list counts as empty is judged before
 * the text filter, so a text without matches isn't taken for missing partitions.
 */
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useExpandWhileFiltering, useListState, useOpenOnlyRow } from '../../common/list/listState';
import { isSame, useStores } from '../../libs/useStores';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { DeviceNotices, useUnconnectedDevices } from '../integrations/DeviceNotices';
import { NoSensors } from '../integrations/NoSensors';
import { useListUpdates } from '../integrations/useListUpdates';
import { PartitionsListItem, PartitionsZonesListItem } from './PartitionsListItem';
import {
  ADDITIONAL_LIST_OPTIONS,
  getMenuSelections,
  getPartitions,
  type ListedPartition,
  sensorIsIntrusion,
} from './partitionSelections';

type SensorRow = ListEntry<Pick<ListedPartition, 'sensor'>>;

/** The partitions of all connected recorders, with the zones of each below it. */
export function PartitionsList({ id }: { id: string }) {
  const { filterText, sort, selection } = useListState(id);
  const partitions = useStores(() => getPartitions(id, sort), isSame);
  const selections = useStores(getMenuSelections);
  // The text may name a state, which changes while the zone stays the same.
  const filtered = useStores(
    () =>
      filterText ? partitions.flatMap((partition) => filterPartition(partition, filterText)) : partitions,
    isSame,
  );
  const unconnected = useUnconnectedDevices(sensorIsIntrusion);
  // A text and the choice of alerts can both hide a sensor whose state then changes, so either one
  // makes the list narrowed.
  useListUpdates(unconnected, {
    isNarrowed: filterText !== '' || selection === ADDITIONAL_LIST_OPTIONS.alertAlarm.key,
    isEmpty: partitions.length === 0,
  });
  // The keys are those of all partitions for the choice, not only of the ones that match, so
  // typing doesn't change them.
  const keys = partitions.map(({ sensor }) => getDeviceSensorKey(sensor));
  useExpandWhileFiltering(id, keys);
  useOpenOnlyRow(id, keys);

  const displayed = KZ._('Displaying {0} partitions.');
  const header = (
    <ListHeader
      id={id}
      displayed={filtered.length}
      total={partitions.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} partitions.'),
        totalContent: displayed,
        totalContentSingle: displayed,
      }}
      selections={selections}
    >
      <DeviceNotices isEmpty={partitions.length === 0} unconnected={unconnected} suits={sensorIsIntrusion} />
    </ListHeader>
  );
  const noItems = (
    <NoSensors
      total={partitions.length}
      header={KZ.N_('No Available Partitions')}
      body={KZ.N_('There are no partitions available for the current selection.')}
    />
  );
  return <List id={id} header={header} items={filtered.map(toRow)} noItems={noItems} />;
}

/** A partition that shows the text keeps all its zones, another one only those that do. */
function filterPartition(partition: ListedPartition, text: string): readonly ListedPartition[] {
  // The partition is asked first, as its match settles the matter for its zones. If only one of
  // three zones matches, the result is a copy with that zone, and the entry in partitions keeps
  // all three. Without a match, the empty array makes flatMap drop the entry.
  if (PartitionsListItem.containsText({ partition: partition.sensor }, text)) return [partition];
  const zones = partition.zones.filter((zone) => PartitionsZonesListItem.containsText({ zone }, text));
  return zones.length > 0 ? [{ ...partition, zones }] : [];
}

const toRow = ({ sensor, zones }: ListedPartition): SensorRow => ({
  key: getDeviceSensorKey(sensor),
  content: drawPartition,
  sensor,
  children: zones.map(
    (zone): SensorRow => ({
      key: getDeviceSensorKey(zone),
      content: drawZone,
      sensor: zone,
    }),
  ),
});

/**
 * Partitions and zones share the row type, and only the content function tells them apart.
 */
const drawPartition: SensorRow['content'] = ({ sensor }) => <PartitionsListItem partition={sensor} />;
const drawZone: SensorRow['content'] = ({ sensor }) => <PartitionsZonesListItem zone={sensor} />;
