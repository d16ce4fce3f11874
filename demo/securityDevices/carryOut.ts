import {
  securityIntegrationsSensorAction as actions,
  securityIntegrationsSensorState as states,
  securityIntegrationsSensorType as types,
} from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import type { SecurityDevice, Sensor } from '../site/securityDevices';
import { arm, disarm, isArming, reportZone } from './intrusion';
import { change, keepRecord, later, ownersOf, partsOf } from './sensorStates';

/** Milliseconds that a device takes until a sensor shows what it was told. */
const REACTION = 400;

/** By action: the state that it brings, the one that it ends, and the action that follows a timed one. */
const switches: Readonly<Record<number, { begins: number; ends: number; followedBy?: number }>> = {
  [actions.lock]: { begins: states.locked, ends: states.unlocked },
  [actions.unlock]: { begins: states.unlocked, ends: states.locked, followedBy: actions.lock },
  [actions.activate]: {
    begins: states.activated,
    ends: states.deactivated,
    followedBy: actions.deactivate,
  },
  [actions.deactivate]: { begins: states.deactivated, ends: states.activated },
  [actions.enableReader]: { begins: states.readerEnabled, ends: states.readerDisabled },
  [actions.disableReader]: { begins: states.readerDisabled, ends: states.readerEnabled },
  [actions.inputSupervised]: { begins: states.inputSupervised, ends: states.inputNotSupervised },
  [actions.inputUnsupervised]: { begins: states.inputNotSupervised, ends: states.inputSupervised },
};

/**
 * Does to a sensor what a user wants, a moment later.
 *
 * @param seconds after which the device undoes it; 0 lets it stay
 */
export function carryOut(
  device: SecurityDevice,
  sensor: Sensor,
  action: number,
  { seconds, user }: { seconds: number; user: string },
): void {
  later(sensor, REACTION, () => {
    if (isArming(action)) arm(device, sensor, action, user);
    else if (action === actions.disarm) disarm(device, sensor, user);
    else turn(device, sensor, action, seconds);
  });
}

function turn(device: SecurityDevice, sensor: Sensor, action: number, seconds: number): void {
  const effect = switches[action];
  if (!effect) return;
  const { begins, ends, followedBy } = effect;
  change(sensor, { begins: [begins], ends: [ends] });
  if (sensor.type === types.zone) reportZone(device, sensor);
  if (action === actions.unlock) {
    for (const door of ownersOf(device, sensor, types.door)) letSomebodyThrough(device, door);
  }
  if (seconds > 0 && followedBy) later(sensor, seconds * 1000, () => turn(device, sensor, followedBy, 0));
}

/** Milliseconds until somebody opens a door that was unlocked, and for which it is open then. */
const ARRIVAL = 1500;
const PASSAGE = 3000;

function letSomebodyThrough(device: SecurityDevice, door: Sensor): void {
  later(door, ARRIVAL, () => {
    const open = [states.doorOpen];
    change(door, { begins: open });
    for (const reader of partsOf(device, door, types.reader)) {
      keepRecord(reader, { status: [states.readerAccessGranted], statusMessage: 'Card 40117' });
    }
    later(door, PASSAGE, () => change(door, { ends: open }));
  });
}
