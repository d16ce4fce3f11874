/*
 * Lets a site's security devices be read and changed from outside. Each call looks up its recorder
 * and device anew and then works on the site's own objects, so its effect shows at once. Sensor
 * states go through `setStates`, so that a zone changed here can also set off the alarm of its
 * partition.
 */
import { securityIntegrationsDeviceConnectionStatus } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { findDevice } from '../findDevice';
import type { Id } from '../Id';
import type { Site } from '../Site';
import type { SecurityDevice, Sensor } from '../site/securityDevices';
import { setStates } from './intrusion';
import type { SecurityDeviceSteering } from './SecurityDeviceSteering';

export function steerSecurityDevices(site: Site): SecurityDeviceSteering {
  const find = (recorder: Id, id: Id) => findDevice(site.findRecorder(recorder).securityDevices, id);
  return {
    sensorActions: () => site.sensorActions,
    getSensor(recorder, device, id) {
      const { status, alarm } = findSensor(find(recorder, device), id);
      return { status, alarm };
    },
    setSensor(recorder, device, id, states) {
      const owner = find(recorder, device);
      setStates(owner, findSensor(owner, id), states);
    },
    setDevice(recorder, id, state) {
      const device = find(recorder, id);
      // Without `isListed` the device stays listed or removed as it was, so a new connection alone
      // doesn't bring it back.
      const { connection, isListed = !device.isRemoved } = state;
      if (connection) device.connectionStatus = securityIntegrationsDeviceConnectionStatus[connection];
      device.isRemoved = !isListed;
    },
    endDeviceLogin: (recorder, device) => site.deviceLogins.endOn(find(recorder, device)),
  };
}

function findSensor({ sensors }: SecurityDevice, id: Id): Sensor {
  // Compared as text, so that 7 and '7' find the same sensor.
  const sensor = sensors.find(({ sensorId }) => `${sensorId}` === `${id}`);
  if (!sensor) throw new Error(`There is no sensor ${id}.`);
  return sensor;
}
