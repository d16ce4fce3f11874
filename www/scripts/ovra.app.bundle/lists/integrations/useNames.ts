import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import { placeOf } from '../../stores/aggregators/placeOf';

/** What a sensor is called, and where it belongs. A sensor that gets another name stays the same object. */
export const useNames = (sensor: KZWEB2.SecurityIntegrationsDeviceSensor) =>
  useStores(() => ({ name: follow(sensor).name, place: placeOf(sensor).join(' - ') }));
