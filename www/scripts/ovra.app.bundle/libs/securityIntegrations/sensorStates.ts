import * as KZWEB2 from '../../../api-v2';
import type { SensorStatusRecord } from '../../../api-v2/events/SecurityIntegrationsDeviceSensor';
import { sensorIsConnected } from './SecurityIntegrationsUtils';

/* What the reported states of a sensor mean. */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const types = KZWEB2.securityIntegrationsSensorType;
const states = KZWEB2.securityIntegrationsSensorState;
const alarms = KZWEB2.securityIntegrationsSensorAlarm;
const actions = KZWEB2.securityIntegrationsSensorAction;

/** @param kinds of the alarms that mean the same: some sensors raise an alarm, and report no state */
const reports =
  (state: number, ...kinds: readonly number[]) =>
  ({ status, alarm }: Sensor): boolean =>
    status.includes(state) || kinds.some((kind) => alarm.includes(kind));

export const isArmed = reports(states.armed);
export const isDisarmed = reports(states.disarmed);
export const isUnlocked = reports(states.unlocked);
export const isActivated = reports(states.activated);
export const isLockFailure = reports(states.lockFailure);
export const isDoorForcedOpen = reports(states.doorForcedOpen, alarms.doorForcedOpen);
export const isDoorOpenTooLong = reports(states.doorOpenTooLong, alarms.doorOpenTooLong);
export const isDoorOpen = reports(states.doorOpen);
export const isReaderDisabled = reports(states.readerDisabled);
export const isReaderDenied = reports(states.readerAccessDenied);
export const isReaderGranted = reports(states.readerAccessGranted);
export const isRexDenied = reports(states.rexDenied);
export const isRexGranted = reports(states.rexGranted);
/** An input, an exit request or a zone that is bypassed. */
export const isUnsupervised = reports(states.inputNotSupervised);
export const isInputAlarmed = reports(states.inputAlarmed, alarms.input);
export const isIntrusionAlarmed = reports(states.intrusionAlarmed, alarms.intrusion);
export const isZoneOpen = reports(states.zoneOpen);
export const isZoneAlarm = reports(states.zoneAlarm, alarms.zone);
/** The exit delay is running. */
export const isPreArm = reports(states.preArm);
/** The entry delay is running. */
export const isPreDisarm = reports(states.preDisarm);
export const isPartitionArmedStay = reports(states.partitionArmedStay);
export const isPartitionArmedAway = reports(states.partitionArmedAway);
export const isPartitionArmedNoEntryDelay = reports(states.partitionArmedNoEntryDelay);
export const isPartitionNotReady = reports(states.partitionNotReady);
export const isNotMonitoring = reports(states.notMonitoring);
export const isStateError = reports(states.stateError);

const armedStates = [
  isArmed,
  isPartitionArmedStay,
  isPartitionArmedAway,
  isPartitionArmedNoEntryDelay,
  isPreArm,
  isPreDisarm,
  isIntrusionAlarmed,
];

/** Whether there is something to disarm. Some partitions tell only how they are armed, and some doors only when they aren't. */
export const canBeDisarmed = (sensor: Sensor): boolean =>
  !isDisarmed(sensor) && (sensor.type === types.door || armedStates.some((holds) => holds(sensor)));

/** Whether a door also takes part in intrusion. */
export const supportsIntrusion = ({ availableActions }: Sensor): boolean =>
  availableActions.includes(actions.arm) || availableActions.includes(actions.disarm);

export const lastSensorStatus = ({ persistedStatus }: Sensor): SensorStatusRecord | undefined =>
  persistedStatus.at(-1);

/** Whether a partition is to offer any action at all. */
export const stateAllowsAction = (sensor: Sensor): boolean =>
  sensorIsConnected(sensor) && !isNotMonitoring(sensor) && !isStateError(sensor);

const alarmStates = [isDoorForcedOpen, isInputAlarmed, isIntrusionAlarmed, isZoneAlarm];

/** Red: somebody has to look. It outweighs being alerted. */
export const isAlarmed = (sensor: Sensor): boolean =>
  alarmStates.some((holds) => holds(sensor)) ||
  sensor.alarm.some((kind) => kind !== alarms.none && kind !== alarms.doorOpenTooLong);

const alertStates = [
  isDoorOpenTooLong,
  isLockFailure,
  isReaderDenied,
  isRexDenied,
  isPreArm,
  isPreDisarm,
  isUnsupervised,
  isNotMonitoring,
  isStateError,
  // Nothing else tells that a timed unlock has begun, and when it has ended.
  isUnlocked,
];

/** Yellow: not as it should be for long. */
export const isAlerted = (sensor: Sensor): boolean => alertStates.some((holds) => holds(sensor));
