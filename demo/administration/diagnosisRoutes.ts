/*
 * Answers three questions about the state of the web service: how its network looks, which
 * features are ready, and which recorders can be reached. Nearly everything is gathered from the
 * configuration at the moment of asking; only the time of the last connectivity test is remembered
 * between requests.
 */
import { credStatus } from '../../www/scripts/api-v2/head/credStatus';
import { relayErrors } from '../../www/scripts/api-v2/head/relayErrors';
import { toUtcText } from '../dates';
import { type DemoRequest, originOf, type RouteTable, succeed } from '../http';
import type { Site } from '../Site';
import { accountStatus } from './accounts';

/** What a web service finds out about itself. */
export function diagnosisRoutes(site: Site): RouteTable {
  const { connections, remoteServers, ports, settings } = site.configuration;
  // Shared by all clients of this table. It begins with the start time known when the table is
  // built, and a later restart doesn't move it.
  let lastTest = site.startedAt;

  return {
    serviceConnectivityStatus: (request) => {
      // Only a forced test moves the time. The description itself is fresh in either case.
      if (request.data.get('force') === 'true') lastTest = new Date();
      return succeed({ ...describeNetwork(site, request), lastUpdated: toUtcText(lastTest) });
    },

    serviceConfigStatus: () => {
      // Read anew for each request, because a move of the ports replaces this object. One flag
      // serves both entries, as the subscription channel has no state of its own here.
      const { https } = ports.isOpen;
      return succeed({
        ssl: { http: https, ws: https },
        pushNotifications: { certificates: site.hasFcm },
        updates: settings.updates.url !== '',
      });
    },

    serviceServerStatus: () =>
      succeed({
        servers: connections.list().map((connection) => {
          // Anything but a valid account becomes false, so this reply doesn't tell a wrong
          // password from an account that is switched off.
          const { passthrough, powerUser } = accountStatus(connection, connection.recorder);
          return {
            id: connection.id,
            reachable: connection.recorder !== undefined,
            passthrough: passthrough === credStatus.valid,
            poweruser: powerUser === credStatus.valid,
          };
        }),
        remoteServers: remoteServers
          .list()
          .map(({ id }) => ({ id, connected: false, passthrough: false, poweruser: false })),
      }),
  };
}

/** It lies behind a router that lets all its ports through. */
function describeNetwork({ configuration }: Site, request: DemoRequest) {
  // The internal address is the host name by which the client asked, so it differs between clients
  // that use different names. Without a relay its entry is missing altogether, since spreading
  // false adds nothing.
  const { ports, settings } = configuration;
  const { http, https } = ports.isOpen;
  const { hostname } = new URL(originOf(request));
  return {
    internalIp: [{ address: hostname, mac: '00-16-3E-00-00-01' }],
    externalIp: '203.0.113.7',
    ...(settings.basic.relay && { relay: { error: relayErrors.none, address: hostname } }),
    connectivity: { outbound: true, http, https, ws: http, wss: https },
  };
}
