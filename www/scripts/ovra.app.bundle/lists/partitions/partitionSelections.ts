import type * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import { getSelection, narrowToServer, serverSelections } from '../../common/list/listState';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import { memoiseLast } from '../../libs/memoiseLast';
import { type ListSortType, ListSortTypes, sortItems } from '../../libs/SortUtils';
import {
  findParentSensor,
  sensorIsConnected,
  sensorIsPartition,
  sensorIsZone,
} from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { isAlarmed, isAlerted } from '../../libs/securityIntegrations/sensorStates';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import {
  frequentIntrusions,
  liveIntrusions,
  recentIntrusions,
} from '../../stores/aggregators/ListSelectionUtils';
import { getServersFor } from '../../stores/aggregators/Server';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getDeviceSensorKey, getServerKey } from '../../types/StoreUtils';
import { defaultSensorsSort } from '../integrations/sensorOrder';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

export const ADDITIONAL_LIST_OPTIONS = {
  alertAlarm: { key: 'alertAlarm', display: KZ.N_('Alerts and Alarms') },
} as const satisfies Record<string, ListOption>;

/** Whether a sensor may stand in the list. */
export const sensorIsIntrusion = (sensor: Sensor): boolean =>
  sensorIsPartition(sensor) || sensorIsZone(sensor);

/** The entries of the selection menu. */
export function getMenuSelections(): readonly ListOption[] {
  const { all, live, recent, frequent } = ListItems;
  return [
    all,
    live,
    recent,
    frequent,
    ADDITIONAL_LIST_OPTIONS.alertAlarm,
    ...serverSelections(getServersFor('watch')),
  ];
}

/** A row of the first level: a partition, or a zone whose partition isn't listed, if it has one. */
export type ListedPartition = { sensor: Sensor; zones: readonly Sensor[] };

/** The partitions of a list for what the user has chosen there, each with its zones. */
export const getPartitions = (id: string, sort: ListSortType): readonly ListedPartition[] =>
  separatePartitionsAndZones(getDisplayedSensors(getSelection(id), sort));

function getDisplayedSensors(selection: string, sort: ListSortType): readonly Sensor[] {
  switch (selection) {
    case ListTypes.live:
      return liveIntrusions(PanelStore.getCameras(PanelGroupTypes.live));
    case ListTypes.recent:
      return recentIntrusions();
    case ListTypes.frequent:
      return frequentIntrusions();
    case ADDITIONAL_LIST_OPTIONS.alertAlarm.key:
      return getConnectedIntrusions(sort).filter((sensor) => isAlerted(sensor) || isAlarmed(sensor));
    default:
      return narrowToServer(getConnectedIntrusions(sort), selection, ({ device }) =>
        getServerKey(device.server),
      );
  }
}

const getConnectedIntrusions = (sort: ListSortType): readonly Sensor[] =>
  listIntrusions(SecurityIntegrationsStore.getAllSensors(), SecurityIntegrationsStore.getAllDevices(), sort);

/** Devices come and go, too, and change in place: with each change there is another list of them. */
const listIntrusions = memoiseLast(
  (sensors: readonly Sensor[], _devices: readonly object[], sort: ListSortType): readonly Sensor[] => {
    const intrusions = sensors.filter((sensor) => sensorIsIntrusion(sensor) && sensorIsConnected(sensor));
    return sort === ListSortTypes.normal
      ? intrusions.sort(defaultSensorsSort)
      : sortItems(intrusions, ['name', 'id'], sort);
  },
);

/** Puts each zone below its partition, wherever the two stand. */
function separatePartitionsAndZones(sensors: readonly Sensor[]): readonly ListedPartition[] {
  // Of partitions alone: zones that contain each other would hide both.
  const partitions = sensors.filter(sensorIsPartition);
  const placed = sensors.map((sensor) => ({
    sensor,
    parent: sensorIsZone(sensor) ? findParentSensor(sensor, partitions) : undefined,
  }));
  const zones = groupBy(placed, ({ parent }) => (parent ? getDeviceSensorKey(parent) : ''));
  return (zones.get('') ?? []).map(({ sensor }) => ({
    sensor,
    zones: (zones.get(getDeviceSensorKey(sensor)) ?? []).map(({ sensor: zone }) => zone),
  }));
}
