import type * as KZWEB2 from '../../../api-v2';
import { placeOf } from '../../lists/integrations/placeOf';
import { Summary } from './Summary';

type SensorPlaceProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** Where a partition or a zone belongs: its web service, its recorder and its device. */
export const SensorPlace = ({ sensor }: SensorPlaceProps) => <Summary lines={placeOf(sensor)} />;
