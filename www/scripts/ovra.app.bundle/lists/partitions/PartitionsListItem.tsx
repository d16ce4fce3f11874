/*
 * Draws the rows for partitions and zones and tells whether a filter text matches them. Both
 * exported components hand their sensor to one shared row, whose tap makes that sensor the target
 * and opens its page. Their containsText functions work on the props alone, so a list can filter
 * without rendering a row.
 */
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PartitionsPageActions from '../../actions/PartitionsPageActions';
import { getStatusText } from '../../common/integrations/getStatusText';
import { SecurityIntegrationIcon } from '../../common/integrations/SecurityIntegrationIcon';
import { StateText } from '../../common/integrations/StateText';
import { useUpdates } from '../../common/integrations/useUpdates';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';
import { sensorIsZone } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { placeOf } from '../../stores/aggregators/placeOf';
import { useNames } from '../integrations/useNames';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

type PartitionsListItemProps = {
  /** A partition, or a zone that stands by itself. */
  partition: Sensor;
};

export function PartitionsListItem({ partition }: PartitionsListItemProps) {
  return <SensorRow sensor={partition} showsPlace />;
}

PartitionsListItem.containsText = ({ partition }: PartitionsListItemProps, text: string): boolean => {
  // Parts that placeOf doesn't give become empty strings, so a shorter place still yields a
  // complete list of texts.
  const [service = '', server = '', device = ''] = placeOf(partition);
  return matchesText([partition.name, service, '-', server, '-', device, getStatusText(partition)], text);
};

type PartitionsZonesListItemProps = { zone: Sensor };

/** A zone below its partition. */
export const PartitionsZonesListItem = ({ zone }: PartitionsZonesListItemProps) => (
  <SensorRow sensor={zone} />
);

// Leaves out the place, which a zone's row doesn't draw either: the name of a server isn't looked
// for here, though it is for a partition.
PartitionsZonesListItem.containsText = ({ zone }: PartitionsZonesListItemProps, text: string): boolean =>
  matchesText([zone.name, getStatusText(zone)], text);

type SensorRowProps = { sensor: Sensor; showsPlace?: boolean };

/**
 * Without showsPlace the row has two lines, name and state; with it the place stands between them.
 */
function SensorRow({ sensor, showsPlace = false }: SensorRowProps) {
  useUpdates([sensor]);
  const { name, place } = useNames(sensor);
  return (
    <ListItem
      left={<SecurityIntegrationIcon sensor={sensor} />}
      lines={[name, ...(showsPlace ? [place] : []), <StateText key="state" item={sensor} isQuiet />]}
      onTap={() => openSensor(sensor)}
    />
  );
}

function openSensor(sensor: Sensor): void {
  // The target comes first, so that it is already set when the change of page is asked for.
  PartitionsPageActions.setTargetSensor(sensor);
  ApplicationActions.changePage(sensorIsZone(sensor) ? PageTypes.zone : PageTypes.partition);
}
