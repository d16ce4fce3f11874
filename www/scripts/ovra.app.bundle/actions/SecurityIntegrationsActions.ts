import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import type { StoredDocument } from '../types/StoredDocument';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('SecurityIntegrationsActions');

type FetchedDevices = { server: KZWEB2.Server; devices: readonly KZWEB2.SecurityIntegrationsDevice[] };
export type FetchedSensors = {
  device: KZWEB2.SecurityIntegrationsDevice;
  sensors: readonly KZWEB2.SecurityIntegrationsDeviceSensor[];
};
export type SensorAction = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor; action: number };

/** What can happen to access-control and intrusion devices. */
class SecurityIntegrationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  fetchDevices(server: KZWEB2.Server) {
    const { fetchDevicesSuccess, fetchDevicesError } = SecurityIntegrationsActions;
    const report = reportOutcome(
      logger,
      'fetch security integrations devices',
      server,
      fetchDevicesSuccess,
      fetchDevicesError,
    );
    server.getSecurityIntegrationsDevices(report);
    return server;
  }

  fetchDevicesSuccess(
    server: KZWEB2.Server,
    devices: readonly KZWEB2.SecurityIntegrationsDevice[],
  ): FetchedDevices {
    return { server, devices };
  }

  fetchDevicesError(server: KZWEB2.Server) {
    return server;
  }

  fetchSensorsSuccess(device: FetchedSensors['device'], sensors: FetchedSensors['sensors']): FetchedSensors {
    return { device, sensors };
  }

  /** The web service has carried out what the user asked of a door, a zone or the like. */
  performSensorActionSuccess(sensor: SensorAction['sensor'], action: number): SensorAction {
    return { sensor, action };
  }
}

const SecurityIntegrationsActions = appFlux.createActions(
  SecurityIntegrationsActionSet,
  'SecurityIntegrationsActions',
);
export default SecurityIntegrationsActions;
