import * as KZWEB2 from '../../../api-v2';
import { getDeviceSensorKey } from '../../types/StoreUtils';

/* What kind a sensor is, what contains it, and what an action makes of it. The first screen carries this file. */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const { door, lock, reader, rex, relay, input, partition, zone } = KZWEB2.securityIntegrationsSensorType;
const accessControlTypes: readonly number[] = [door, lock, reader, rex, relay, input];

export const sensorIsPartition = ({ type }: Sensor): boolean => type === partition;
export const sensorIsZone = ({ type }: Sensor): boolean => type === zone;

/** Whether it is a door or may belong to one. */
export const sensorIsAccessControl = ({ type }: Sensor): boolean => accessControlTypes.includes(type);

/**
 * Whether it is to be listed as a door: it is one, or it belongs to none, as a lock on a garden gate may.
 *
 * @param sensors all that are known
 */
export const sensorIsDoor = (sensor: Sensor, sensors: readonly Sensor[]): boolean =>
  sensor.type === door || (sensorIsAccessControl(sensor) && !findParentSensor(sensor, sensors));

const { connectionSuccessful, lastCommandFailed } = KZWEB2.securityIntegrationsDeviceConnectionStatus;

/** Whether its recorder reaches a device. One that has refused a command is still there, and may take the next one. */
export const deviceIsConnected = ({
  enabled,
  connectionStatus,
}: KZWEB2.SecurityIntegrationsDevice): boolean =>
  enabled && (connectionStatus === connectionSuccessful || connectionStatus === lastCommandFailed);

export const sensorIsConnected = ({ device }: Sensor): boolean => deviceIsConnected(device);

/** Lists put the kinds in this order. */
export const sensorTypeSortPriority = ({ type }: Sensor): number =>
  type > KZWEB2.securityIntegrationsSensorType.none && type <= zone ? type : Number.MAX_SAFE_INTEGER;

/** The sensor of the same device that contains a sensor. A sensor doesn't know where it belongs itself. */
export const findParentSensor = (sensor: Sensor, sensors: readonly Sensor[]): Sensor | undefined =>
  findParents(sensors).get(getDeviceSensorKey(sensor));

const parentsOfLists = new WeakMap<readonly Sensor[], ReadonlyMap<string, Sensor>>();

/** What contains each sensor, by the sensor's key. It is worked out once for each list. */
function findParents(sensors: readonly Sensor[]): ReadonlyMap<string, Sensor> {
  const known = parentsOfLists.get(sensors);
  if (known) return known;
  const parents = new Map<string, Sensor>();
  for (const parent of sensors) {
    for (const id of parent.inputs) {
      const key = getDeviceSensorKey({ device: parent.device, id });
      if (`${id}` !== `${parent.id}` && !parents.has(key)) parents.set(key, parent);
    }
  }
  parentsOfLists.set(sensors, parents);
  return parents;
}

const actions = KZWEB2.securityIntegrationsSensorAction;
const states = KZWEB2.securityIntegrationsSensorState;

const EFFECTS: Readonly<Record<number, number>> = {
  [actions.lock]: states.locked,
  [actions.unlock]: states.unlocked,
  [actions.activate]: states.activated,
  [actions.deactivate]: states.deactivated,
  [actions.arm]: states.armed,
  [actions.armAway]: states.partitionArmedAway,
  [actions.armStay]: states.partitionArmedStay,
  [actions.armNoEntryDelay]: states.partitionArmedNoEntryDelay,
  [actions.disarm]: states.disarmed,
  [actions.enableReader]: states.readerEnabled,
  [actions.disableReader]: states.readerDisabled,
  [actions.inputSupervised]: states.inputSupervised,
  [actions.inputUnsupervised]: states.inputNotSupervised,
};

/** Whether a sensor reports what an action was to bring about. */
export function hasSensorStateUpdated({ status }: Sensor, action: number): boolean {
  const effect = EFFECTS[action];
  return effect !== undefined && status.includes(effect);
}
