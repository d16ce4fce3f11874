/*
 * Picks and sorts the doors for a list by the choice stored under the list's id. Live, recent and
 * frequent doors come from aggregators and are sorted on each call, while the default choice
 * filters the store's sensors through a function that remembers its last result.
 */
import type * as KZWEB2 from '../../../api-v2';
import { getSelection } from '../../common/list/listState';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import { memoiseLast } from '../../libs/memoiseLast';
import { type ListSortType, ListSortTypes, sortItems } from '../../libs/SortUtils';
import { sensorIsConnected, sensorIsDoor } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { frequentDoors, liveDoors, recentDoors } from '../../stores/aggregators/ListSelectionUtils';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { defaultDoorSort } from '../integrations/sensorOrder';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const { all, live, recent, frequent } = ListItems;

/** The entries of the selection menu. */
export const DOOR_SELECTIONS: readonly ListOption[] = [all, live, recent, frequent];

/** The doors of a list for what the user has chosen there. */
export function getDoors(id: string, sort: ListSortType): readonly Sensor[] {
  // Recent and frequent doors go through sortItems whatever the sort is. Live and connected ones
  // go through sortDoors, which puts the order by recorder, kind and name in place of the normal
  // sort.
  switch (getSelection(id)) {
    case ListTypes.live:
      return sortDoors(liveDoors(PanelStore.getCameras(PanelGroupTypes.live)), sort);
    case ListTypes.recent:
      // The spread gives sortItems an array of its own, so that sorting in place could not reorder
      // the aggregator's list.
      return sortItems([...recentDoors()], ['name', 'id'], sort);
    case ListTypes.frequent:
      return sortItems([...frequentDoors()], ['name', 'id'], sort);
    default: {
      const { getAllSensors, getAllDevices } = SecurityIntegrationsStore;
      return getConnectedDoors(getAllSensors(), getAllDevices(), sort);
    }
  }
}

const sortDoors = (doors: readonly Sensor[], sort: ListSortType): readonly Sensor[] =>
  sort === ListSortTypes.normal
    ? doors.toSorted(defaultDoorSort)
    : sortItems([...doors], ['name', 'id'], sort);

/** Devices come and go, too, and change in place: with each change there is another list of them. */
const getConnectedDoors = memoiseLast(
  (sensors: readonly Sensor[], _devices: readonly object[], sort: ListSortType): readonly Sensor[] =>
    sortDoors(
      sensors.filter((sensor) => sensorIsConnected(sensor) && sensorIsDoor(sensor, sensors)),
      sort,
    ),
);
