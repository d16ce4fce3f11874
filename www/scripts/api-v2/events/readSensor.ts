import { securityIntegrationsSensorState } from '../head/securityIntegrationsTypes';
import {
  idOf,
  listOf,
  needed,
  numberOf,
  type Read,
  type Reader,
  recordOf,
  type Sent,
  textOf,
  timeOf,
} from '../request/reading';
import type { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';
import {
  SecurityIntegrationsDeviceSensor,
  type SensorStatusRecord,
} from './SecurityIntegrationsDeviceSensor';

const { stateError } = securityIntegrationsSensorState;

/**
 * Without states, a door counts as closed and a lock as locked. So one that can't be read is told as an error of the
 * state.
 */
const statesOf: Reader<number[]> = (sent, name) => {
  if (sent === undefined || sent === null) return undefined;
  return listOf((state) => numberOf(state) ?? stateError)(sent, name) ?? [stateError];
};

const presentMembers = {
  sensorId: needed(idOf),
  status: statesOf,
  alarm: listOf(numberOf),
  statusMessage: textOf,
};

/** How a sensor is now, as subscribers get it. The time stays a text. */
export const sensorStatusRecord = recordOf({
  ...presentMembers,
  deviceId: needed(idOf),
  statusTimestamp: textOf,
});

const pastStatusRecord = recordOf({
  // An access that was refused must not pass for one that was granted.
  status: needed(listOf(needed(numberOf))),
  statusTimestamp: timeOf,
  statusMessage: textOf,
  statusDuration: numberOf,
});

/** Whatever else a device tells of an earlier status stays with it. */
const pastStatusOf: Reader<SensorStatusRecord> = (sent) => {
  const past = pastStatusRecord(sent);
  if (!past) return undefined;
  const { statusTimestamp = null, statusMessage = '' } = past;
  return { ...(sent as Sent), ...past, statusTimestamp, statusMessage };
};

export const sensorRecord = recordOf({
  ...presentMembers,
  name: textOf,
  type: numberOf,
  direction: numberOf,
  availableActions: listOf(numberOf),
  inputs: listOf(idOf),
  defaultActionTimeout: numberOf,
  maxActionTimeout: numberOf,
  statusTimestamp: timeOf,
  persistedStatus: listOf(pastStatusOf),
});

export const readSensor = (
  sensor: Read<typeof sensorRecord>,
  device: SecurityIntegrationsDevice,
): SecurityIntegrationsDeviceSensor =>
  new SecurityIntegrationsDeviceSensor(
    device,
    sensor.sensorId,
    sensor.name,
    sensor.type,
    sensor.direction,
    sensor.availableActions,
    sensor.inputs,
    sensor.defaultActionTimeout,
    sensor.maxActionTimeout,
    sensor.status,
    sensor.alarm,
    sensor.statusTimestamp,
    sensor.statusMessage,
    sensor.persistedStatus,
  );
