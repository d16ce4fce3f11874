/*
 * Translates requests about recorders into calls on two lists, the connections that the web
 * service opens and the remote servers. Parameters are read into settings first, then the list is
 * changed, and the reply is built from the result. Refusals thrown by the lists or the readers
 * aren't caught here. Replies to changes say that no restart is needed, so changes to these lists
 * count at once.
 */
import { asDownload, byMethod, type DemoReply, type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { readWholeNumber } from '../readWholeNumber';
import type { Site } from '../Site';
import { accountStatus, readDealings } from './accounts';
import type { Connection } from './Connections';
import { describeConnection, readConnection, readServerList, writeServerList } from './serverListFile';

/** The connections between a web service and its recorders. */
export function connectionRoutes(site: Site): RouteTable {
  // Taken once for the whole table, so the routes go on using these two objects for as long as
  // they exist.
  const { connections, remoteServers } = site.configuration;

  return {
    serviceConfigServers: byMethod({
      GET: () =>
        succeed({
          servers: connections.list().map((connection) => ({
            ...describeConnection(connection),
            friendlyName: connection.recorder?.name ?? '',
            status: accountStatus(connection, connection.recorder),
          })),
        }),
      // Adding and changing share one reply, which tells the client the id and whether the
      // accounts work.
      POST: ({ data }) => confirm(connections.add(readConnection(data))),
      PUT: ({ data }) => confirm(connections.change(data.get('id'), readConnection(data))),
      DELETE: ({ data }) => {
        connections.delete(data.get('id'));
        return succeed({ restart: false });
      },
    }),

    serviceConfigServersWfx: byMethod({
      GET: ({ data }) => {
        const list = writeServerList(connections.list());
        const name = data.get('filename');
        // Only an absent name puts the list into the reply as a value; an empty one still makes it
        // a download.
        return name === null ? succeed({ ini: list }) : { body: list, headers: asDownload(name) };
      },
      POST: ({ data }) => {
        // This comes before the import, so a request with both a url and a list is refused and
        // changes nothing.
        if (data.has('url')) throw new Refusal('The list could not be fetched');
        connections.import(readServerList(data.get('ini') ?? ''));
        return succeed({ restart: false, servers: connections.list().map(describeConnection) });
      },
    }),

    serviceConfigRemoteServers: byMethod({
      GET: () =>
        succeed({ remoteServers: remoteServers.list().map((server) => ({ ...server, friendlyName: '' })) }),
      POST: ({ data }) => succeed({ restart: false, id: remoteServers.add(readRemoteServer(data)).id }),
      PUT: ({ data }) => {
        // All settings are replaced: a text that the request leaves out becomes empty and a switch
        // becomes false, so clients have to send the unchanged ones too.
        remoteServers.change(data.get('id'), readRemoteServer(data));
        return succeed({ restart: false });
      },
      DELETE: ({ data }) => {
        remoteServers.delete(data.get('id'));
        return succeed({ restart: false });
      },
    }),

    serviceConfigRemoteServersListener: byMethod({
      GET: () => succeed({ enabled: remoteServers.isListening, port: remoteServers.port }),
      POST: ({ data }) => {
        remoteServers.port = readWholeNumber(data.get('port') ?? '');
        // Anything but the text "true", a missing parameter included, turns the listener off.
        remoteServers.isListening = data.get('enabled') === 'true';
        return succeed({ restart: false });
      },
    }),

    // Fields are picked one by one, so that nothing else known about a recorder, such as its
    // users, gets into the reply.
    serviceDiscovery: () =>
      succeed({
        servers: connections.discover().map(({ address, port, name, macAddress, system }) => ({
          address,
          port,
          name,
          macAddress,
          model: system.model,
          serial: system.serial,
        })),
      }),
  };
}

/**
 * An identifier of blanks alone is trimmed to an empty one, which the list then refuses.
 */
const readRemoteServer = (data: URLSearchParams) => ({
  identifier: data.get('identifier')?.trim() ?? '',
  ...readDealings(data),
});

/** What a changed connection is answered with. */
function confirm(connection: Connection): DemoReply {
  // Worked out after the change, so it judges the new accounts. An account that is switched off
  // counts as not present, one on an unreachable recorder as invalid.
  const { passthrough, powerUser } = accountStatus(connection, connection.recorder);
  return succeed({
    id: connection.id,
    restart: false,
    passthroughStatus: passthrough,
    powerUserStatus: powerUser,
  });
}
