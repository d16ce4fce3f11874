import { steadyNow } from '@brinmoor/chain';
import { askAs } from '@brinmoor/chain/wish';
import type * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { deviceIsConnected } from '../libs/securityIntegrations/SecurityIntegrationsUtils';
import { askForState, isStateLost, noteQuestion, type StateRequest, stateKeys } from '../libs/stateReports';
import type {
  DeviceLogin,
  GrantedLogin,
  KeptFor,
  SensorActionFailure,
  SensorRequest,
} from '../types/SecurityIntegrations';
import type { StoredDocument } from '../types/StoredDocument';
import { getDeviceSensorKey } from '../types/StoreUtils';
import { endDeviceLogin } from './deviceLogins';
import { believe, getListing } from './listings';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('SecurityIntegrationsActions');

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

export type FetchedDevices = { server: KZWEB2.Server; devices: readonly Device[]; isPolled: boolean };
export type FetchedSensors = {
  device: Device;
  sensors: readonly Sensor[];
  /** When the request left, by `steadyNow`. */
  askedAt: number;
};
export type SensorAction = { sensor: Sensor; action: number };
export type FailedSensorAction = SensorAction & { failure: SensorActionFailure };

export type CompletedDeviceLogin = KeptFor &
  GrantedLogin & {
    device: Device;
    /** Empty for an access code. */
    username: string;
  };
/** A log-in that was kept. */
export type KeptDeviceLogin = GrantedLogin & { device: Device };

/** What can happen to access-control and intrusion devices. */
class SecurityIntegrationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** @param isPolled asks for the devices alone; otherwise the sensors of all of them are asked for, too */
  fetchDevices(server: KZWEB2.Server, isPolled = false) {
    const { fetchDevicesSuccess, fetchDevicesError } = SecurityIntegrationsActions;
    const key = stateKeys.devices(server);
    const take = believe(SecurityIntegrationsActions.fetchDevices, (_server, devices: readonly Device[]) =>
      fetchDevicesSuccess(server, devices, isPolled),
    );
    const request = askForState();
    noteQuestion(key);
    const report = reportOutcome<KZWEB2.Server, [Device[]]>(
      logger,
      'Get security integrations devices failed',
      server,
      (_server, devices) => {
        if (request.answer(key)) take(server, devices);
      },
      () => {
        request.lose(key);
        fetchDevicesError(server);
      },
    );
    server.getSecurityIntegrationsDevices(report);
    return server;
  }

  fetchDevicesSuccess(server: KZWEB2.Server, devices: readonly Device[], isPolled = false): FetchedDevices {
    return { server, devices, isPolled };
  }

  fetchDevicesError(server: KZWEB2.Server) {
    return server;
  }

  /** @param isUrgent waits for nothing: for what has just been done to a sensor */
  fetchSensors(device: Device, isUrgent = false) {
    noteQuestion(stateKeys.sensors(device));
    askAs(isUrgent ? { rank: 'atOnce' } : {}, () => askForSensors(device));
    return device;
  }

  fetchSensorsSuccess(device: Device, sensors: readonly Sensor[], askedAt = steadyNow()): FetchedSensors {
    return { device, sensors, askedAt };
  }

  fetchSensorsError(device: Device) {
    return device;
  }

  /** Has a recorder's list of devices polled, until as many have unsubscribed as have subscribed. */
  subscribeDeviceUpdates(device: Pick<Device, 'server'>) {
    return device;
  }

  unsubscribeDeviceUpdates(device: Pick<Device, 'server'>) {
    return device;
  }

  /** Has the sensors of the sensor's device polled, and whether the device is connected. */
  subscribeToSensorUpdates(sensor: Pick<Sensor, 'device'>) {
    return sensor;
  }

  unsubscribeFromSensorUpdates(sensor: Pick<Sensor, 'device'>) {
    return sensor;
  }

  /**
   * Has a door, a zone or the like do something, after the log-in to its device where that wants one. A sensor takes one
   * action at a time. `SecurityIntegrationActionManager` sends it.
   */
  performSensorAction(request: SensorRequest) {
    return request;
  }

  /** The web service has carried out what the user asked of a door, a zone or the like. */
  performSensorActionSuccess(sensor: Sensor, action: number): SensorAction {
    return { sensor, action };
  }

  /** It hasn't, or nobody knows. The user is told. */
  performSensorActionError(
    sensor: Sensor,
    action: number,
    failure: SensorActionFailure = 'refused',
  ): FailedSensorAction {
    return { sensor, action, failure };
  }

  /** Asks the user to log in to a device, unless a log-in is kept. */
  addLoginRequest(device: Device) {
    return device;
  }

  acknowledgeLoginRequest(device: Device) {
    return device;
  }

  /** Puts a kept log-in into force again. The web service needn't be asked. */
  updateDeviceToken(login: KeptDeviceLogin) {
    return login;
  }

  /** Logs the user in to a device, as soon as its recorder can be asked. `SecurityIntegrationActionManager` does so. */
  performDeviceLogin(login: DeviceLogin) {
    return login;
  }

  performDeviceLoginSuccess(login: CompletedDeviceLogin) {
    return login;
  }

  performDeviceLoginError(device: Device) {
    return device;
  }

  /**
   * Logs the user out of a device. It may refuse that because the log-in is over already, which can't be told from other reasons: then
   * nobody uses it any more here.
   *
   * @param token that of a kept log-in, which the device may not have got since the start
   */
  performDeviceLogout(device: Device, token = device.isLoggedIn() ? device.token : null) {
    const { performDeviceLogoutSuccess, performDeviceLogoutError } = SecurityIntegrationsActions;
    if (!token) {
      performDeviceLogoutSuccess.defer(device);
      return device;
    }
    const report = reportOutcome(
      logger,
      'Security integration logout failed',
      device.server,
      () => performDeviceLogoutSuccess(device),
      (_server, status) =>
        isRefusal(status) ? performDeviceLogoutSuccess(device) : performDeviceLogoutError(device),
    );
    Object.assign(device.snapshot(), { token }).logout(report);
    return device;
  }

  performDeviceLogoutSuccess(device: Device) {
    return device;
  }

  /** Nobody knows whether the log-in has ended. The user is told, and can try again. */
  performDeviceLogoutError(device: Device) {
    return device;
  }

  /** Ends a log-in that the web service no longer accepts: here in any case, whatever it answers. */
  dropDeviceLogin(device: Device) {
    void endDeviceLogin(device);
    return device;
  }

  /** Ends log-ins that have run out. The web service would accept for hours what the user chose not to keep. */
  endExpiredLogins(devices: readonly Device[]) {
    for (const device of devices) void endDeviceLogin(device);
    return devices;
  }

  /** Logs out of every device, and forgets every log-in. */
  clearAllCredentials() {
    return true;
  }
}

const SecurityIntegrationsActions = appFlux.createActions(
  SecurityIntegrationsActionSet,
  'SecurityIntegrationsActions',
);
export default SecurityIntegrationsActions;

/** By what `believe` knows the list of a device's sensors among those of its recorder. */
export const sensorsOf = ({ id }: Device) => ({
  id: `${SecurityIntegrationsActions.fetchSensors.id} ${id}`,
});

/** Milliseconds that a device may take to tell which sensors it has, although how they stand is old news by then. */
const FIRST_LIST_PATIENCE = 30_000;

function askForSensors(device: Device): void {
  const { fetchSensorsSuccess, fetchSensorsError } = SecurityIntegrationsActions;
  const key = stateKeys.sensors(device);
  const request = askForState();
  const take = (answer: readonly Sensor[]) =>
    believe(sensorsOf(device), (_server, sensors: readonly Sensor[]) => {
      if (answer.length === 0 && sensors.length > 0) request.lose(key);
      else noteMissing(request, sensors, answer);
      fetchSensorsSuccess(device, sensors, request.askedAt);
    })(device.server, answer);
  const report = reportOutcome<KZWEB2.Server, [Sensor[]]>(
    logger,
    'Get security integrations sensors failed',
    device.server,
    (_server, sensors) => {
      // A recorder that has lost its device goes on telling what it heard last.
      const isRemembered = !deviceIsConnected(device);
      if (request.answer(key, isRemembered)) take(sensors);
    },
    () => {
      request.lose(key);
      fetchSensorsError(device);
    },
  );
  const isUnknown = getListing(device.server, sensorsOf(device)).isEmpty;
  device.getSensors(report, isUnknown ? FIRST_LIST_PATIENCE : undefined);
}

/** Of those that are missing, nobody knows how they stand. */
function noteMissing(request: StateRequest, sensors: readonly Sensor[], answer: readonly Sensor[]): void {
  const answered = new Set(answer.map(getDeviceSensorKey));
  for (const sensor of sensors) {
    const key = stateKeys.missingSensor(sensor);
    if (!answered.has(getDeviceSensorKey(sensor))) request.lose(key);
    else if (isStateLost(key)) request.answer(key);
  }
}
