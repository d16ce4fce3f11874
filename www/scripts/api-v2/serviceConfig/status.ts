/*
 * Asks the web service about the state of a service configuration: its connectivity, its SSL, push
 * and update settings, and its servers. The exported functions hand `configCall` a request and a
 * reader. The reader checks the raw reply against a record and builds the diagnosis objects from
 * it, in a tuple with the order of the callback's results.
 */
import type { ServiceConfig } from '../admin/ServiceConfig';
import {
  ServerConfigStatus,
  ServiceConfigStatus,
  ServiceConnectivity,
  ServiceIPAddress,
  ServiceNetworkConfig,
  ServicePushNotificationStatus,
  ServiceRelayInfo,
  ServiceSSLStatus,
  ServiceUpdatesStatus,
} from '../admin/ServiceDiagnosis';
import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { flagOf, listOf, needed, numberOf, recordOf, type Sent, textOf, timeOf } from '../request/reading';
import { configCall } from './configCall';

const connectivityRecord = recordOf({
  internalIp: listOf(recordOf({ address: needed(textOf), mac: textOf })),
  externalIp: textOf,
  relay: recordOf({ error: numberOf, address: textOf }),
  // Without this block, every port would pass for one that can't be reached.
  connectivity: needed(recordOf({ outbound: flagOf, http: flagOf, https: flagOf, ws: flagOf, wss: flagOf })),
  lastUpdated: timeOf,
});

/**
 * The strict comparison matters: a text such as "false" or a number such as 1 would be truthy, but
 * leaves the request without `force` here.
 */
export function checkConnectivity(
  config: ServiceConfig,
  callback: Callback<[connectivity: ServiceConnectivity, lastUpdated: Date | null]>,
  force: boolean,
): void {
  // Scripts of host pages pass all sorts of things, and the test takes its time.
  const request = { path: urls.serviceConnectivityStatus, data: force === true ? { force } : {} };
  configCall(config, request, callback, readConnectivity);
}

function readConnectivity(reply: Sent): [ServiceConnectivity, Date | null] {
  const { internalIp, externalIp = '', relay, connectivity, lastUpdated } = needed(connectivityRecord)(reply);
  const { outbound, http, https, ws, wss } = connectivity;
  // Without a list of internal addresses this stays undefined, whereas an empty list stays a list.
  // The external address below becomes an object in either case.
  const internal = internalIp?.map(({ address, mac }) => new ServiceIPAddress(address, mac));
  const network = new ServiceNetworkConfig(internal, new ServiceIPAddress(externalIp));
  // A reply without a relay gives undefined, so that it differs from a relay that has told no
  // error.
  const relayInfo = relay && new ServiceRelayInfo(relay.error, relay.address);
  return [new ServiceConnectivity(network, outbound, http, https, ws, wss, relayInfo), lastUpdated ?? null];
}

const sslRecord = recordOf({ http: flagOf, ws: flagOf });
const pushRecord = recordOf({ certificates: flagOf });

export function getConfigStatus(
  config: ServiceConfig,
  callback: Callback<[status: ServiceConfigStatus]>,
): void {
  // None of these parts is needed: where one is missing, its object is still built, with undefined
  // for what wasn't told.
  const read = ({ ssl, pushNotifications, updates }: Sent): [ServiceConfigStatus] => {
    const protocols = sslRecord(ssl);
    return [
      new ServiceConfigStatus(
        new ServiceSSLStatus(protocols?.http, protocols?.ws),
        new ServicePushNotificationStatus(pushRecord(pushNotifications)?.certificates),
        new ServiceUpdatesStatus(flagOf(updates)),
      ),
    ];
  };
  configCall(config, { path: urls.serviceConfigStatus }, callback, read);
}

/**
 * Both kinds of servers share these members. A status without an id could not be matched to a
 * server, so the id is needed.
 */
const accountMembers = { id: needed(numberOf), passthrough: flagOf, poweruser: flagOf };

const statusRecord = recordOf({
  servers: listOf(recordOf({ ...accountMembers, reachable: flagOf })),
  remoteServers: listOf(recordOf({ ...accountMembers, connected: flagOf })),
});

export function getServerStatus(
  config: ServiceConfig,
  callback: Callback<[statuses: ServerConfigStatus[]]>,
): void {
  // Joins both lists, local servers first. `reachable` and `connected` end up in the same place of
  // the status, and the last argument marks a remote server. One server 3 and one remote server 9
  // give two statuses, 3 and then 9, the second with `true` at its end. A missing list counts as
  // empty.
  const read = (reply: Sent): [ServerConfigStatus[]] => {
    const { servers = [], remoteServers = [] } = needed(statusRecord)(reply);
    return [
      [
        ...servers.map(
          ({ id, reachable, passthrough, poweruser }) =>
            new ServerConfigStatus(id, reachable, passthrough, poweruser),
        ),
        ...remoteServers.map(
          ({ id, connected, passthrough, poweruser }) =>
            new ServerConfigStatus(id, connected, passthrough, poweruser, true),
        ),
      ],
    ];
  };
  configCall(config, { path: urls.serviceServerStatus }, callback, read);
}
