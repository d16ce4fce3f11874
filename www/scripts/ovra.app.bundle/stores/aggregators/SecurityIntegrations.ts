import * as KZWEB2 from '../../../api-v2';
import { StatusTypes } from '../../libs/securityIntegrations/SecurityIntegrationsStatusTypes';
import { sensorIsConnected } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import {
  type AccessControlSensorActionData,
  getValidSensorActions,
} from '../../libs/securityIntegrations/sensorActions';
import { isLockFailure, isUnlocked } from '../../libs/securityIntegrations/sensorStates';
import { getStateTime, isStateCurrent, isStateLost, stateKeys } from '../../libs/stateReports';
import { getDeviceSensorKey, getSecurityIntegrationDeviceKey } from '../../types/StoreUtils';
import type { TappedItem } from '../../types/Tap';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';
import TapStore from '../TapStore';
import { follow } from './follow';
import { getConnectedServers } from './Server';

/* What can be said and done about doors, zones, their devices and soft triggers. The first screen doesn't carry it. */

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/**
 * When the state was reported that is known of something, in milliseconds since 1970, unless it is the present one: then
 * nothing. 0 where none was ever reported.
 *
 * Whatever shows such a state asks this, so that an old one never passes for the present one.
 */
export function getOldStateTime(item: Sensor | KZWEB2.Trigger | Device): number | undefined {
  follow(item);
  const server = item instanceof KZWEB2.SecurityIntegrationsDeviceSensor ? item.device.server : item.server;
  const keys = findStateKeys(item);
  const isPresent =
    keys.every(isStateCurrent) &&
    getConnectedServers().includes(server) &&
    (!(item instanceof KZWEB2.SecurityIntegrationsDeviceSensor) || sensorIsConnected(item));
  if (isPresent) return undefined;
  const own = item instanceof KZWEB2.SecurityIntegrationsDeviceSensor ? item.statusTimestamp : null;
  return (getStateTime(keys[0]) ?? own)?.getTime() ?? 0;
}

/** Whether the last request for a state was in vain, or the next one is late. */
export const isStateOverdue = (item: Sensor | KZWEB2.Trigger | Device): boolean =>
  findStateKeys(item).some((key) => isStateLost(key) || (getStateTime(key) && !isStateCurrent(key)));

/** The key under which a state is asked for, and others without which it can't be trusted. */
function findStateKeys(item: Sensor | KZWEB2.Trigger | Device): readonly [string, ...string[]] {
  if (item instanceof KZWEB2.Trigger) return [stateKeys.trigger(item)];
  if (item instanceof KZWEB2.SecurityIntegrationsDevice) return [stateKeys.devices(item.server)];
  const ownKey = stateKeys.missingSensor(item);
  const key = isStateLost(ownKey) ? ownKey : stateKeys.sensors(item.device);
  return [key, stateKeys.devices(item.device.server)];
}

/**
 * Whether another device of the recorder has a sensor of the same id, too. Associations name no device, and so may mean that one.
 */
export const hasNamesake = ({ device, id }: Pick<Sensor, 'device' | 'id'>): boolean =>
  SecurityIntegrationsStore.getSensorsById(device.server, id).some(
    (sensor) => getSecurityIntegrationDeviceKey(sensor.device) !== getSecurityIntegrationDeviceKey(device),
  );

/**
 * Why a door may be open although it reports itself that all is well: the state of one of its locks, untranslated.
 * Nothing while they all are as they should be.
 */
export function findOpenLock(door: Sensor): string | undefined {
  const locks = listLocks(door);
  if (locks.some(isUnlocked)) return StatusTypes.STATUS_UNLOCKED;
  return locks.some(isLockFailure) ? StatusTypes.STATUS_LOCK_FAILURE : undefined;
}

/** Whether a sensor, or a lock of it, may stand otherwise by now than it reports: an action was sent there. */
export const isChanging = (sensor: Sensor): boolean =>
  [sensor, ...listLocks(sensor)].some(SecurityIntegrationsStore.isSensorChanging);

/** Whether something is still to happen that the user has asked of an item, or of a lock of it: "(Sending Action)". */
export const isActedOn = (item: TappedItem): boolean =>
  item instanceof KZWEB2.Trigger
    ? TapStore.isOnItsWay(item)
    : [item, ...listLocks(item)].some(TapStore.isOnItsWay);

const listLocks = ({ device, inputs }: Sensor): readonly Sensor[] =>
  inputs
    .flatMap((id) => SecurityIntegrationsStore.getSensorByKey(getDeviceSensorKey({ device, id })) ?? [])
    .filter(({ type }) => type === KZWEB2.securityIntegrationsSensorType.lock);

/** What the user may do with a sensor now, in the order in which the sensor lists it. */
export function getAvailableActions(sensor: Sensor): readonly AccessControlSensorActionData[] {
  return getValidSensorActions(sensor, SecurityIntegrationsStore.findParentSensor(sensor)).filter(
    ({ sensorId }) => SecurityIntegrationsStore.canUserPerformActionOnSensor(sensor.device, sensorId),
  );
}
