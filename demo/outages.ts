import { difference } from 'es-toolkit';
import {
  securityIntegrationsSensorAlarm as alarms,
  securityIntegrationsSensorState as states,
} from '../www/scripts/api-v2/head/securityIntegrationsTypes';
import { depot } from './site/depot';
import { cameraIds } from './site/depot/cameras';
import { deviceIds, sensorIds } from './site/depot/securityDevices';
import type { DeviceConnection, SensorStates, Steering } from './steering';

/** Milliseconds. */
const LOST_SIGNAL = { every: 120_000, last: 20_000 };
const DOOR_LEFT_OPEN = { every: 150_000, last: 30_000 };
const OPEN_ZONE = { every: 100_000, last: 15_000 };
const FAILED_COMMAND = { every: 130_000, last: 25_000 };
const RECONNECTION = { every: 210_000, last: 8_000 };

type Depot = Pick<Steering, 'setCameraStatus' | 'getSensor' | 'setSensor' | 'setDevice'>;

/**
 * Lets the camera "Roof Stair" lose its signal now and then, the door "Workshop" stand open for too long, and the zone
 * "Roller Door" open, so that whoever tries the depot sees that, too. The panel of the doors fails to carry out a command, or
 * is logged in to anew.
 */
export function startOutages(service: Depot): void {
  const { id } = depot();
  nowAndThen(LOST_SIGNAL, (loss) => service.setCameraStatus(id, cameraIds.roofStair, { loss }));

  /** What else the sensor reports meanwhile stays. */
  const report =
    (device: number, sensor: number, { status, alarm }: SensorStates) =>
    (isSo: boolean) => {
      const now = service.getSensor(id, device, sensor);
      const added = isSo ? { status, alarm } : { status: [], alarm: [] };
      service.setSensor(id, device, sensor, {
        status: [...difference(now.status, status), ...added.status],
        alarm: [...difference(now.alarm, alarm), ...added.alarm],
      });
    };
  const openTooLong = { status: [states.doorOpen, states.doorOpenTooLong], alarm: [alarms.doorOpenTooLong] };
  nowAndThen(DOOR_LEFT_OPEN, report(deviceIds.doors, sensorIds.workshop, openTooLong));
  const open = { status: [states.zoneOpen], alarm: [] };
  nowAndThen(OPEN_ZONE, report(deviceIds.burglarAlarm, sensorIds.rollerDoor, open));

  const connect = (connection: DeviceConnection) => (isSo: boolean) =>
    service.setDevice(id, deviceIds.doors, { connection: isSo ? connection : 'connectionSuccessful' });
  nowAndThen(FAILED_COMMAND, connect('lastCommandFailed'));
  nowAndThen(RECONNECTION, connect('authenticating'));
}

function nowAndThen({ every, last }: typeof OPEN_ZONE, happen: (isSo: boolean) => void): void {
  const begin = () => {
    happen(true);
    setTimeout(happen, last, false).unref();
  };
  setInterval(begin, every).unref();
}
