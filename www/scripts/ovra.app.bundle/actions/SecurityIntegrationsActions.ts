import type * as KZWEB2 from '../../api-v2';
import type { DeviceCredentials } from '../../api-v2/events/deviceCalls';
import type { ItemId } from '../../api-v2/ItemId';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { askForState, stateKeys } from '../libs/stateReports';
import type { SensorRequest } from '../types/SecurityIntegrations';
import type { StoredDocument } from '../types/StoredDocument';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('SecurityIntegrationsActions');

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

export type FetchedDevices = { server: KZWEB2.Server; devices: readonly Device[] };
export type FetchedSensors = { device: Device; sensors: readonly Sensor[] };
export type SensorAction = { sensor: Sensor; action: number };

/** How long a log-in to a device is kept: for 30 days, for this run, or not at all. */
export type KeptFor = { saveCredentials: boolean; sessionOnly: boolean };

export type DeviceLogin = KeptFor & {
  device: Device;
  /** Nothing for a log-in that was kept. */
  credentials?: DeviceCredentials;
  expiration?: Date | null;
};
export type CompletedDeviceLogin = DeviceLogin & { sensorIds: readonly ItemId[] };

/** What can happen to access-control and intrusion devices. */
class SecurityIntegrationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  fetchDevices(server: KZWEB2.Server) {
    const { fetchDevicesSuccess, fetchDevicesError } = SecurityIntegrationsActions;
    const request = askForState();
    const key = stateKeys.devices(server);
    const report = reportOutcome<KZWEB2.Server, [Device[]]>(
      logger,
      'Get security integrations devices failed',
      server,
      (_server, devices) => {
        if (request.answer(key)) fetchDevicesSuccess(server, devices);
      },
      () => {
        request.lose(key);
        fetchDevicesError(server);
      },
    );
    server.getSecurityIntegrationsDevices(report);
    return server;
  }

  fetchDevicesSuccess(server: KZWEB2.Server, devices: readonly Device[]): FetchedDevices {
    return { server, devices };
  }

  fetchDevicesError(server: KZWEB2.Server) {
    return server;
  }

  fetchSensors(device: Device) {
    const { fetchSensorsSuccess, fetchSensorsError } = SecurityIntegrationsActions;
    const request = askForState();
    const key = stateKeys.sensors(device);
    const report = reportOutcome<KZWEB2.Server, [Sensor[]]>(
      logger,
      'Get security integrations sensors failed',
      device.server,
      (_server, sensors) => {
        if (request.answer(key)) fetchSensorsSuccess(device, sensors);
      },
      () => {
        request.lose(key);
        fetchSensorsError(device);
      },
    );
    device.getSensors(report);
    return device;
  }

  fetchSensorsSuccess(device: Device, sensors: readonly Sensor[]): FetchedSensors {
    return { device, sensors };
  }

  fetchSensorsError(device: Device) {
    return device;
  }

  /** Has a recorder's list of devices polled, until as many have unsubscribed as have subscribed. */
  subscribeDeviceUpdates(device: Device) {
    return device;
  }

  unsubscribeDeviceUpdates(device: Device) {
    return device;
  }

  subscribeToAllDeviceUpdates() {
    return true;
  }

  unsubscribeFromAllDeviceUpdates() {
    return true;
  }

  /** Has the sensors of the sensor's device polled, and whether the device is connected. */
  subscribeToSensorUpdates(sensor: Sensor) {
    return sensor;
  }

  unsubscribeFromSensorUpdates(sensor: Sensor) {
    return sensor;
  }

  /** Has a door, a zone or the like do something, after the log-in to its device where that wants one. */
  performSensorAction(request: SensorRequest) {
    const { sensor, action, duration } = request;
    const { device } = sensor;
    const { addLoginRequest, performSensorActionSuccess, performSensorActionError } =
      SecurityIntegrationsActions;
    if (!device.isLoggedIn()) {
      addLoginRequest.defer(device);
      return request;
    }
    sensor.performAction(
      (status, isCarriedOut) => {
        if (status.success && isCarriedOut) performSensorActionSuccess.defer(sensor, action);
        else performSensorActionError.defer(sensor, action);
      },
      action,
      duration,
    );
    return request;
  }

  /** The web service has carried out what the user asked of a door, a zone or the like. */
  performSensorActionSuccess(sensor: Sensor, action: number): SensorAction {
    return { sensor, action };
  }

  performSensorActionError(sensor: Sensor, action: number): SensorAction {
    return { sensor, action };
  }

  /** Forgets what was to be sent after the log-in to a device. */
  removePendingAction(device: Device) {
    return device;
  }

  /** Asks the user to log in to a device, unless a log-in is kept. */
  addLoginRequest(device: Device) {
    return device;
  }

  acknowledgeLoginRequest(device: Device) {
    return device;
  }

  performDeviceLogin(login: DeviceLogin) {
    const { device, credentials, expiration } = login;
    const { performDeviceLoginSuccess, performDeviceLoginError } = SecurityIntegrationsActions;
    if (!credentials) return login;
    device.login(
      (status, _token, _expiration, sensorIds = []) => {
        if (status.success) performDeviceLoginSuccess.defer({ ...login, sensorIds });
        else performDeviceLoginError.defer(login);
      },
      credentials,
      expiration,
    );
    return login;
  }

  performDeviceLoginSuccess(login: CompletedDeviceLogin) {
    return login;
  }

  performDeviceLoginError(login: DeviceLogin) {
    return login;
  }

  performDeviceLogout(device: Device) {
    const { performDeviceLogoutSuccess, performDeviceLogoutError } = SecurityIntegrationsActions;
    if (!device.isLoggedIn()) {
      performDeviceLogoutSuccess.defer(device);
      return device;
    }
    device.logout(({ success }) => {
      if (success) performDeviceLogoutSuccess.defer(device);
      else performDeviceLogoutError.defer(device);
    });
    return device;
  }

  performDeviceLogoutSuccess(device: Device) {
    return device;
  }

  performDeviceLogoutError(device: Device) {
    return device;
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
