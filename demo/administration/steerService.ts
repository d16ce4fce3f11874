/*
 * Gives tests and demos a handle on a running site, by writing to its shared state or calling its
 * entrances and broker.
 */
import type { Site } from '../Site';
import type { ServiceSteering } from './ServiceSteering';

export const steerService = (site: Site): ServiceSteering => ({
  // With one argument both versions become equal.
  setVersion(version, availableVersion = version) {
    site.version = version;
    site.availableVersion = availableVersion;
  },
  setServiceLogin(type) {
    site.serviceLogin = type;
  },
  setAddresses(addresses) {
    site.addresses = addresses;
  },
  openAddress: (protocol, port) => site.entrances.open(protocol, port),
  closeAddress: (url) => site.entrances.close(url),
  cutConnections() {
    site.entrances.cutConnections();
    site.broker.cut();
  },
  setOffline: (isOffline) => site.setOffline(isOffline),
  setMaintenance(maintenance) {
    const { configuration } = site;
    Object.assign(configuration.maintenance, maintenance);
    // Started after the new values are in place, and not awaited.
    void configuration.restarts.comeBack();
  },
});
