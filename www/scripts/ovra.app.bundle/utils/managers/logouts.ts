import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { abandonLogins, endDeviceLogin } from '../../actions/deviceLogins';
import { endServiceLogin } from '../../actions/endServiceLogin';
import { endSession } from '../../actions/endSession';
import { announceLogout } from '../../actions/farewells';
import { outdateCalls } from '../../actions/outdatedCalls';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import { endMoves, stopMoves } from '../../actions/ptzMoves';
import { dismissPushClient } from '../../actions/pushClients';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { endSearchSessions } from '../../actions/searchSessions';
import { appFlux } from '../../libs/appFlux';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import type { PushClient } from '../../types/PushNotificationTypes';
import {
  getSecurityIntegrationDeviceKey,
  getServerKey,
  getServiceKey,
  isOwnedBy,
} from '../../types/StoreUtils';
import { isInstallationKnown, untilInstallationKnown } from '../installation';

/*
 * Ends log-ins, for as long as the page lives: an application that is over still logs out. It hears of each action before
 * the stores do. They know until then what is open, and have only to forget it.
 */

const { getAllDevices, getCredentialsForDevice: getKept } = SecurityIntegrationsStore;

type Device = KZWEB2.SecurityIntegrationsDevice;

/** What ends together. */
type Ending = {
  /** That of the recorder or the web service that is left; missing where all of them are. */
  ownerKey?: string;
  pushClients?: readonly PushClient[];
  devices: readonly Device[];
  servers?: readonly KZWEB2.Server[];
  services?: readonly KZWEB2.Service[];
};

/**
 * Ends what is open from the inside out, since a web service lets each thing end only under the log-in around it. That
 * one waits until the rest has been heard.
 */
function end({ ownerKey, pushClients = [], devices, servers = [], services = [] }: Ending): void {
  stopMoves(ownerKey);
  announceLogout(ownerKey);
  for (const client of pushClients) {
    const { known } = ServiceStore.getSoughtService(client.service); // the store may forget it
    if (known) PushNotificationsActions.identifyClient.defer(client, known);
    if (isInstallationKnown()) void dismissPushClient(client);
  }
  endDeviceLogins(devices);
  for (const server of servers.filter(ServerStore.getLoginInfo)) endSession(server);
  for (const service of services) {
    endSearchSessions(getServiceKey(service));
    endServiceLogin(service);
  }
}

/** A log-in goes on that a backup has brought back by the end of the present run. */
function endDeviceLogins(devices: readonly Device[]): void {
  const isKeptAgain = (token: string) =>
    SecurityIntegrationsStore.getState().loginData.some((login) => login.token === token);
  for (const device of devices) {
    void endDeviceLogin(device, device.token ?? getKept(device)?.token, isKeptAgain);
  }
}

const listDevices = (ownerKey: string) =>
  getAllDevices().filter((device) => isOwnedBy(getSecurityIntegrationDeviceKey(device), [ownerKey]));

/** A log-in that the user chose to keep waits for the return of its recorder. */
const listUnkept = (ownerKey: string) => listDevices(ownerKey).filter((device) => !getKept(device));

/** The session itself ends with `performLogout`, once nobody works under it any more. */
function leaveServer(server: KZWEB2.Server): void {
  const ownerKey = getServerKey(server);
  end({ ownerKey, devices: listUnkept(ownerKey) });
  outdateCalls(server);
}

function leaveService(service: KZWEB2.Service, listEnding = listUnkept): void {
  const ownerKey = getServiceKey(service);
  const client = PushNotificationsStore.getClient(service);
  end({
    ownerKey,
    pushClients: client ? [client] : [],
    devices: listEnding(ownerKey),
    servers: ServerStore.getServersForService(service),
    services: [service],
  });
  outdateCalls(service);
}

/**
 * What the user before has kept ends once another one has logged in to the recorder, and can be told of its devices. Until then, a name
 * that was mistyped costs nothing.
 */
appFlux.listenBefore(SecurityIntegrationsActions.fetchDevicesSuccess, ({ devices }) => {
  for (const device of devices) {
    const token = SecurityIntegrationsStore.getLeftToken(device);
    if (token) void endDeviceLogin(device, token);
  }
});

appFlux.listenBefore(ServerActions.disableServer, leaveServer);
appFlux.listenBefore(ServerActions.disconnectServer, leaveServer);
appFlux.listenBefore(ServerActions.dropServer, leaveServer);
appFlux.listenBefore(ServerActions.performLogout, ({ server }) => {
  endDeviceLogins(listUnkept(getServerKey(server))); // there are some only where the recorder wasn't left before
});

appFlux.listenBefore(ServiceActions.disableService, (service) => leaveService(service));
appFlux.listenBefore(ServiceActions.setUserData, ({ service }) => leaveService(service));
appFlux.listenBefore(ServiceActions.deleteService, (service) => leaveService(service, listDevices));
appFlux.listenBefore(ApplicationActions.resetConnection, ({ enabledServices = [] }) => {
  for (const service of enabledServices) {
    const ownerKey = getServiceKey(service);
    end({ ownerKey, devices: listUnkept(ownerKey), servers: ServerStore.getServersForService(service) });
  }
});

/** Nobody may use the log-ins while the application is away, but for what is kept for 30 days. It logs in again. */
appFlux.listenBefore(ApplicationActions.setRunState, (isPaused) => {
  if (!isPaused) return;
  abandonLogins(({ saveCredentials }) => !saveCredentials);
  const devices = getAllDevices().filter((device) => !getKept(device)?.saveToDisk);
  end({ devices, services: ServiceStore.getServices() });
});

/** Nobody will know of anything after this. A backup may bring back a web service with the same key. */
appFlux.listenBefore(ApplicationActions.resetAllData, () => {
  const services = ServiceStore.getServices();
  abandonLogins();
  end({
    pushClients: services.flatMap((service) => PushNotificationsStore.getClient(service) ?? []),
    devices: getAllDevices(),
    servers: ServerStore.getServers(),
    services,
  });
  services.forEach(outdateCalls);
});

/** A camera that doesn't take its stop would else be told so for as long as the application runs. */
appFlux.listenBefore(ServerActions.disableServer, (server) => endMoves(getServerKey(server)));
for (const leaving of [ServiceActions.disableService, ServiceActions.deleteService])
  appFlux.listenBefore(leaving, (service) => endMoves(getServiceKey(service)));
appFlux.listenBefore(ApplicationActions.resetAllData, () => endMoves());

appFlux.listenBefore(SecurityIntegrationsActions.clearAllCredentials, () => {
  abandonLogins();
  endDeviceLogins(getAllDevices());
});

/** A device that has left the list meanwhile must not stay logged in. */
appFlux.listenBefore(SecurityIntegrationsActions.performDeviceLoginSuccess, ({ device, token }) => {
  const isListed = SecurityIntegrationsStore.getDeviceByKey(getSecurityIntegrationDeviceKey(device));
  if (!isListed) void endDeviceLogin(device, token);
});

/** What couldn't be reached when the user left it is told now. */
appFlux.listenBefore(ServiceActions.fetchServersSuccess, async ({ service }) => {
  const left = PushNotificationsStore.getLeftClients(service);
  if (await untilInstallationKnown()) for (const client of left) void dismissPushClient(client);
});
