/*
 * Arms and disarms partitions, and has them react to their zones. Arming begins with an exit
 * delay, after which the sensor takes on its mode; then, as after disarming or a change of a zone,
 * `heedZones` compares the partition with its open zones. All state is kept on the sensors and
 * changed through `change` and `report`, so that whoever watches them hears of it.
 */
import {
  securityIntegrationsSensorAction as actions,
  securityIntegrationsSensorAlarm as alarms,
  securityIntegrationsSensorState as states,
  securityIntegrationsSensorType as types,
} from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import type { SecurityDevice, Sensor } from '../site/securityDevices';
import type { SensorStates } from '../steering';
import { change, keepRecord, later, ownersOf, partsOf, report } from './sensorStates';

/** Seconds in which whoever arms a partition can leave it. */
const EXIT_DELAY = 10;

const modes: Readonly<Record<number, number[]>> = {
  [actions.arm]: [],
  [actions.armAway]: [states.partitionArmedAway],
  [actions.armStay]: [states.partitionArmedStay],
  [actions.armNoEntryDelay]: [states.partitionArmedNoEntryDelay],
};

export const isArming = (action: number): boolean => action in modes;

/**
 * Whatever arming or an intrusion can leave on a sensor, so that no earlier mode or alarm stays
 * beside a new one.
 */
const ARMED = [states.armed, states.preArm, states.intrusionAlarmed, ...Object.values(modes).flat()];

/** Arms a partition, or a door that takes part in intrusion. */
export function arm(device: SecurityDevice, sensor: Sensor, action: number, user: string): void {
  const delay = [states.armed, states.preArm];
  // `change` removes both lists before it appends `begins`, so `armed` and `preArm` hold
  // afterwards although `ARMED` contains them.
  change(sensor, { ends: [states.disarmed, states.partitionNotReady, ...ARMED], begins: delay });
  keepRecord(sensor, { status: delay, statusMessage: user, statusDuration: EXIT_DELAY });
  // A sensor has one timer. A disarming that `carryOut` schedules during the delay replaces this
  // one, so the arming isn't completed after it.
  later(sensor, EXIT_DELAY * 1000, () => {
    change(sensor, { ends: [states.preArm], begins: modes[action] });
    keepRecord(sensor, { status: sensor.status, statusMessage: user });
    heedZones(device, sensor);
  });
}

export function disarm(device: SecurityDevice, sensor: Sensor, user: string): void {
  change(sensor, { ends: ARMED, begins: [states.disarmed] });
  report(sensor, { alarm: [] });
  keepRecord(sensor, { status: sensor.status, statusMessage: user });
  for (const zone of partsOf(device, sensor, types.zone)) {
    change(zone, { ends: [states.zoneAlarm] });
    report(zone, { alarm: [] });
  }
  // Comes after `disarmed` was set: a zone that is still open now makes the partition not ready
  // instead of alarming it.
  heedZones(device, sensor);
}

/** Has a sensor report something, until something else happens to it. */
export function setStates(device: SecurityDevice, sensor: Sensor, reported: Partial<SensorStates>): void {
  report(sensor, reported);
  if (sensor.type === types.zone) reportZone(device, sensor);
}

/** Lets the partitions around a zone notice that it has changed. */
export function reportZone(device: SecurityDevice, zone: Sensor): void {
  for (const partition of ownersOf(device, zone, types.partition)) heedZones(device, partition);
}

/** An open zone that isn't bypassed keeps its partition from being ready, or sets off the alarm of an armed one. */
function heedZones(device: SecurityDevice, partition: Sensor): void {
  const open = partsOf(device, partition, types.zone).filter(
    ({ status }) => status.includes(states.zoneOpen) && !status.includes(states.inputNotSupervised),
  );
  if (partition.status.includes(states.disarmed)) {
    const notReady = [states.partitionNotReady];
    change(partition, open.length > 0 ? { begins: notReady } : { ends: notReady });
    return;
  }
  // Closing the zones doesn't end an alarm. During the exit delay open zones are ignored, until
  // `arm` looks again at its end.
  if (open.length === 0 || partition.status.includes(states.preArm)) return;
  // Read before `change` adds the state, so that further open zones add no second record to the
  // same intrusion.
  const isNew = !partition.status.includes(states.intrusionAlarmed);
  change(partition, { begins: [states.intrusionAlarmed] });
  if (isNew) keepRecord(partition, { status: partition.status, statusMessage: open[0]?.name ?? '' });
  report(partition, { alarm: [alarms.intrusion] });
  for (const zone of open) {
    change(zone, { begins: [states.zoneAlarm] });
    report(zone, { alarm: [alarms.zone] });
  }
}
