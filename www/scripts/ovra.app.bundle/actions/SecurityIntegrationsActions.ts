import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import { Logger } from '../utils/Logger';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('SecurityIntegrationsActions');

export type FetchedDevices = { server: KZWEB2.Server; devices: readonly KZWEB2.SecurityIntegrationsDevice[] };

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
}

const SecurityIntegrationsActions = appFlux.createActions(
  SecurityIntegrationsActionSet,
  'SecurityIntegrationsActions',
);
export default SecurityIntegrationsActions;
