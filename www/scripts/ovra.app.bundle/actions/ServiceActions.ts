import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { DeviceUtils } from '../libs/DeviceUtils';
import type { ServiceUserData } from '../types/ServiceUserData';
import type { StoredDocument } from '../types/StoredDocument';
import { Logger } from '../utils/Logger';

const logger = Logger.getLogger('ServiceActions');

export type AddedService = { service: KZWEB2.Service; userData: ServiceUserData };
export type ChangedService = { service: KZWEB2.Service; userData: Partial<ServiceUserData> };
export type FetchedServers = { service: KZWEB2.Service; servers: readonly KZWEB2.Server[] };

/** The list of web services, as the settings hand it over. */
export type MigratedServices = {
  services: readonly MigratedService[];
  /** The latest version of the web service, when it is known. */
  updateVersion?: string;
};

export type MigratedService = {
  slug: string;
  url: string;
  /** The address serves where there is none. */
  name?: string;
  /** Empty while the right one has yet to be found out. */
  protocol: string;
  /** The log-in to the web service itself. */
  auth?: { enabled: boolean; username: string; password: string };
  /** What its recorders start with. */
  serverDefaults?: { useCredentials: boolean; username: string; password: string; enableAllServers: boolean };
};

/** What is done with one web service: adding and removing it, its settings, and its recorders. */
class ServiceActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  loadMigratedData(migrated: MigratedServices) {
    return migrated;
  }

  addService(added: AddedService) {
    return added;
  }

  enableService(service: KZWEB2.Service) {
    return service;
  }

  disableService(service: KZWEB2.Service) {
    endLogin(service);
    return service;
  }

  deleteService(service: KZWEB2.Service) {
    endLogin(service);
    return service;
  }

  setUserData(changed: ChangedService) {
    endLogin(changed.service);
    return changed;
  }

  /** Tells the latest version of the web service that there is to install. */
  kzFileInfoRetrieved(version: KZWEB2.ServiceVersion) {
    return version;
  }

  fetchServers(service: KZWEB2.Service) {
    service.getServers((status, servers) => {
      if (status.success && servers) {
        ServiceActions.fetchServersSuccess.defer(service, servers);
      } else {
        logger.error('fetch servers', service.name, status.errorText);
        ServiceActions.fetchServersError.defer(service);
      }
    });
    return service;
  }

  fetchServersSuccess(service: KZWEB2.Service, servers: readonly KZWEB2.Server[]): FetchedServers {
    return { service, servers };
  }

  fetchServersError(service: KZWEB2.Service) {
    return service;
  }
}

const ServiceActions = appFlux.createActions(ServiceActionSet, 'ServiceActions');
export default ServiceActions;

/** Ends the log-in to the web service itself. In a browser the pages that it serves share that log-in. */
function endLogin({ auth }: KZWEB2.Service): void {
  if (auth.isAuthenticated() && !DeviceUtils.isBrowser()) auth.logout();
}
