import * as KZWEB2 from '../../api-v2';
import { getSecurityIntegrationDeviceKey } from '../types/StoreUtils';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const { door, lock, reader, rex, relay, input, partition, zone } = KZWEB2.securityIntegrationsSensorType;
const accessControlTypes: readonly number[] = [door, lock, reader, rex, relay, input];

export const sensorIsDoor = ({ type }: Sensor): boolean => type === door;
export const sensorIsPartition = ({ type }: Sensor): boolean => type === partition;
export const sensorIsZone = ({ type }: Sensor): boolean => type === zone;

/** Whether it is a door or may belong to one. */
export const sensorIsAccessControl = ({ type }: Sensor): boolean => accessControlTypes.includes(type);

/** The sensor of the same device that contains a sensor. A sensor doesn't know where it belongs itself. */
export function findParentSensor(sensor: Sensor, sensors: readonly Sensor[]): Sensor | undefined {
  const deviceKey = getSecurityIntegrationDeviceKey(sensor.device);
  return sensors.find(
    ({ device, inputs }) =>
      inputs.some((id) => `${id}` === `${sensor.id}`) &&
      getSecurityIntegrationDeviceKey(device) === deviceKey,
  );
}
