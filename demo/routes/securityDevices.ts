/*
 * Lists a recorder's security devices and their sensors, logs users in to a device and out of it,
 * and carries out actions on sensors. Every handler starts from the visitor, whose recorder limits
 * which devices can be found. A log-in gives a token kept in `site.deviceLogins`, and an action
 * turns that token back into a user, whose rights are then checked. Accepted actions change the
 * device and are added to `site.sensorActions`.
 */
import {
  securityIntegrationsDeviceConnectionStatus as connections,
  securityIntegrationsAuthType,
  securityIntegrationsSensorErrorType,
} from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { readUtcText, toUtcText } from '../dates';
import { byMethod, type DemoRequest, type RouteTable, succeed, withoutEmpty } from '../http';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import { carryOut } from '../securityDevices/carryOut';
import type { DeviceUser, SecurityDevice } from '../site/securityDevices';
import { type Visitor, visitorOf } from '../visitors';

/** With these, a device does what it is told. */
const READY: readonly number[] = [connections.connectionSuccessful, connections.lastCommandFailed];

/** The access-control and intrusion panels of a recorder: how their sensors stand, and what users do to them. */
export const securityDeviceRoutes = (site: Site): RouteTable => ({
  securityIntegrationDevices: (request) =>
    succeed(withoutEmpty({ devices: describeDevices(visitorOf(site, request)) })),

  securityIntegrationsDeviceSensors: byMethod({
    GET: (request) => succeed({ sensors: describeSensors(deviceOf(visitorOf(site, request), request)) }),
    POST: (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      const device = deviceOf(visitor, request);
      const user = userOf(site, device, data.get('token') ?? '');
      // An action that isn't allowed still gets a successful reply, with `actionSuccessful` false.
      // An unknown device or sensor throws a `Refusal` instead.
      const refuse = (operationStatus: number) => succeed({ actionSuccessful: false, operationStatus });
      if (!user) return refuse(securityIntegrationsSensorErrorType.invalidSession);

      // Ids are compared as text, so "07" doesn't find sensor 7.
      const sensor = device.sensors.find(({ sensorId }) => `${sensorId}` === data.get('sensor'));
      if (!sensor) throw new Refusal('Unknown sensor');
      const action = Number(data.get('action'));
      // A missing timeout becomes 0. Text that isn't a number becomes NaN, which fails the
      // comparison with the maximum below, so the action is refused.
      const seconds = Number(data.get('timeout'));
      // All four must hold. A user without a list of sensors may use every sensor of the device,
      // hence the `?? true`.
      const isPossible =
        sensor.availableActions.includes(action) &&
        (user.sensors?.includes(sensor.sensorId) ?? true) &&
        seconds <= sensor.maxActionTimeout &&
        READY.includes(device.connectionStatus);
      if (!isPossible) return refuse(securityIntegrationsSensorErrorType.none);

      // Comes before the record, so an action that throws here isn't listed as done.
      carryOut(device, sensor, action, { seconds, user: user.name });
      site.sensorActions.push({
        recorder: visitor.recorder.id,
        device: device.id,
        sensor: sensor.sensorId,
        action,
        timeout: seconds,
        time: Date.now(),
      });
      return succeed({ actionSuccessful: true, operationStatus: securityIntegrationsSensorErrorType.none });
    },
  }),

  securityIntegrationsDeviceLogin: byMethod({
    POST: (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      const device = deviceOf(visitor, request);
      // With access codes the code alone finds the user. Otherwise name and password must belong
      // to the same user.
      const user = device.users.find(({ name, secret }) =>
        device.auth === securityIntegrationsAuthType.accessCode
          ? secret === data.get('accessCode')
          : name === data.get('username') && secret === data.get('password'),
      );
      if (!user) throw new Refusal('Invalid credentials');
      const wanted = data.get('expiration') ? readUtcText(data.get('expiration')) : undefined;
      // The expiration in the reply is the one that `open` returns, which needn't be the one asked
      // for.
      const { token, expiration } = site.deviceLogins.open(device, user, visitor.s, wanted);
      // Users without a list of their own are told the ids of all the device's sensors.
      const sensors = user.sensors ?? device.sensors.map(({ sensorId }) => sensorId);
      return succeed({ token, expiration: toUtcText(expiration), sensors });
    },
    DELETE: (request) => {
      const device = deviceOf(visitorOf(site, request), request);
      if (!site.deviceLogins.close(request.data.get('token') ?? '', device))
        throw new Refusal('Unable to log out');
      return succeed();
    },
  }),
});

/**
 * Users, with their secrets, and sensors are taken out, and whatever else a device holds is sent.
 * A new field on a device is therefore published unless it is taken out here too.
 */
export const describeDevices = ({ recorder }: Visitor) =>
  recorder.securityDevices
    .filter(({ isRemoved }) => !isRemoved)
    .map(({ users: _users, sensors: _sensors, isRemoved: _isRemoved, ...device }) => ({
      ...device,
      id: `${device.id}`,
    }));

/** As they are now: they change in place. */
export const describeSensors = ({ sensors }: SecurityDevice) => sensors.map((sensor) => ({ ...sensor }));

/**
 * A removed device is refused in the same way as one that never existed.
 */
function deviceOf({ recorder }: Visitor, { data }: DemoRequest): SecurityDevice {
  const device = recorder.securityDevices.find(
    ({ id, isRemoved }) => `${id}` === data.get('device') && !isRemoved,
  );
  if (!device) throw new Refusal('Unknown device');
  return device;
}

/**
 * Has no list of sensors, so on a device without log-ins it may use all of them.
 */
const anybody: DeviceUser = { name: '', secret: '' };

const userOf = (site: Site, device: SecurityDevice, token: string): DeviceUser | undefined =>
  device.auth === securityIntegrationsAuthType.none ? anybody : site.deviceLogins.userOf(token, device);
