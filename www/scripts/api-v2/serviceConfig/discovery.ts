/*
 * Asks the web service for the servers it has discovered and turns the entries of its reply into
 * `DiscoveryServer` objects, with failures explained by the text of the reply.
 */
import { DiscoveryServer } from '../admin/ServerConnection';
import type { ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import { needed, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import { configCall } from './configCall';

/**
 * The address is the one member an entry can't do without.
 */
const foundRecord = recordOf({
  address: needed(textOf),
  port: numberOf,
  name: textOf,
  macAddress: textOf,
  model: textOf,
  serial: textOf,
});

export function getDiscoveredServers(
  config: ServiceConfig,
  callback: Callback<[servers: DiscoveryServer[]]>,
): void {
  // An entry without a port gets port 0, so the constructor is given a number in any case; the
  // other members may stay undefined.
  const read = (reply: Sent): [DiscoveryServer[]] => [
    readList(reply, 'servers', foundRecord).map(
      ({ address, port = 0, name, macAddress, model, serial }) =>
        new DiscoveryServer(address, port, name, macAddress, model, serial),
    ),
  ];
  configCall(config, { path: urls.serviceDiscovery }, callback, read, { explain: getErrorText });
}
