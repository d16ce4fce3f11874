/*
 * Lists doors by reading them from the stores for the current selection, narrowing them by the
 * filter text and turning them into rows. Besides the rows it watches for access control devices
 * that aren't connected, and hands them both to the update hook and to the notices in the header.
 * Whether the list counts as empty is judged before the text filter, so typing doesn't make it
 * look as if there were no doors.
 */
import { useMemo } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { sensorIsAccessControl } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { isSame, useStores } from '../../libs/useStores';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { DeviceNotices, useUnconnectedDevices } from '../integrations/DeviceNotices';
import { NoSensors } from '../integrations/NoSensors';
import { useListUpdates } from '../integrations/useListUpdates';
import { DoorsListItem } from './DoorsListItem';
import { DOOR_SELECTIONS, getDoors } from './doorSelections';

type DoorRow = ListEntry<{ door: KZWEB2.SecurityIntegrationsDeviceSensor }>;

/** The doors of all connected recorders, with their states. */
export function DoorsList({ id }: { id: string }) {
  const { filterText, sort } = useListState(id);
  // A selection may give a new array at each read; isSame is handed over as the comparison so that
  // equal results needn't count as a change.
  const doors = useStores(() => getDoors(id, sort), isSame);
  // The text may name a state, which changes while the door stays the same.
  const filtered = useStores(
    () => (filterText ? doors.filter((door) => DoorsListItem.containsText({ door }, filterText)) : doors),
    isSame,
  );
  // Rows are made anew only when the set of doors changes, not when a door merely changes its
  // state.
  const rows = useMemo(() => filtered.map(toRow), [filtered]);
  // The same predicate goes to DeviceNotices below, so that both speak of the same kind of device.
  const unconnected = useUnconnectedDevices(sensorIsAccessControl);
  // Only the text counts as narrowing here, not a choice in the selection menu.
  useListUpdates(unconnected, { isNarrowed: filterText !== '', isEmpty: doors.length === 0 });

  const header = (
    <ListHeader
      id={id}
      displayed={filtered.length}
      total={doors.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} doors.'),
        totalContent: KZ._('Displaying {0} doors.'),
        totalContentSingle: KZ._('Displaying {0} door.'),
      }}
      selections={DOOR_SELECTIONS}
    >
      <DeviceNotices isEmpty={doors.length === 0} unconnected={unconnected} suits={sensorIsAccessControl} />
    </ListHeader>
  );
  // Gets the number before filtering, so it can differ from zero even though no row is left.
  const noItems = (
    <NoSensors
      total={doors.length}
      header={KZ.N_('No Available Doors')}
      body={KZ.N_('There are no doors available for the current selection.')}
    />
  );
  return <List id={id} header={header} items={rows} noItems={noItems} />;
}

/**
 * Defined below the component that uses it, which works because it is first called during
 * rendering, when the module has been evaluated.
 */
const toRow = (door: DoorRow['door']): DoorRow => ({
  key: getDeviceSensorKey(door),
  content: drawDoor,
  door,
});

/**
 * Shared by all rows and given the door through the entry, so a row needs no function of its own.
 */
const drawDoor: DoorRow['content'] = ({ door }) => <DoorsListItem door={door} />;
