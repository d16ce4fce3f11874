import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import { placeOf } from '../../stores/aggregators/placeOf';
import { Summary } from './Summary';

type SensorPlaceProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** Where a partition or a zone belongs: its web service, its recorder and its device. */
export const SensorPlace = ({ sensor }: SensorPlaceProps) => (
  <Summary lines={useStores(() => placeOf(sensor))} />
);
