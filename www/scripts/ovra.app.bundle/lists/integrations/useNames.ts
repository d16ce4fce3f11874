import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { placeOf } from './placeOf';

/** What a sensor is called, and where it belongs. A sensor that gets another name stays the same object. */
export const useNames = (sensor: KZWEB2.SecurityIntegrationsDeviceSensor) =>
  useStores([SecurityIntegrationsStore], () => ({ name: sensor.name, place: placeOf(sensor).join(' - ') }));
