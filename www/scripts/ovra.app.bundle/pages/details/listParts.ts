import type * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getSecurityIntegrationDeviceKey } from '../../types/StoreUtils';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** What a sensor contains, in the order of its device. Other devices may use the same ids. */
export function listParts({ device, id, inputs }: Sensor): readonly Sensor[] {
  const listed = SecurityIntegrationsStore.getState().sensors[getSecurityIntegrationDeviceKey(device)] ?? [];
  const ids = new Set(inputs.map(String));
  ids.delete(`${id}`); // a device may say that something contains itself
  return listed.filter((sensor) => ids.has(`${sensor.id}`));
}
