/*
 * Asks a web service for its health and turns the reply into a `ServiceHealth`. The records
 * describe the parts that may be sent. `readHealth` then builds an object for each part that is
 * there, with `readServer` doing so for each recorder.
 */
import {
  ServerHealth,
  ServerHealthStreamInfo,
  ServiceHealth,
  ServiceHealthOsInfo,
  ServiceHealthProcessInfo,
  ServiceHealthStreamInfo,
  ServiceHealthSystemInfo,
  ServiceHealthVersionInfo,
} from '../admin/ServiceHealth';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { listOf, needed, numberOf, type Read, recordOf, textOf } from '../request/reading';
import type { Service } from '../Service';

/**
 * Used at two levels: inside each recorder's entry and for the service as a whole.
 */
const streamsRecord = recordOf({ compressed: numberOf, uncompressed: numberOf });

/**
 * No member is marked as needed, so an entry with nothing but `serverID` is still read.
 */
const serverRecord = recordOf({
  serverID: numberOf,
  serverAddress: textOf,
  liveConnections: numberOf,
  searchConnections: numberOf,
  passthroughError: numberOf,
  users: listOf(textOf),
  streams: streamsRecord,
});

/** Web services of different ages tell different parts. */
const healthRecord = needed(
  recordOf({
    uptime: numberOf,
    servers: listOf(serverRecord),
    streams: streamsRecord,
    version: recordOf({ service: textOf, kzapi: textOf, webServer: textOf }),
    os: recordOf({
      system: textOf,
      release: textOf,
      version: textOf,
      machine: textOf,
      processor: textOf,
      node: textOf,
    }),
    processes: listOf(recordOf({ name: textOf, cpu: numberOf, ram: numberOf, serverId: numberOf })),
    system: recordOf({
      cores: numberOf,
      memory: recordOf({ total: numberOf, available: numberOf }),
      cpu: numberOf,
    }),
  }),
);

export function getHealth(service: Service, callback: Callback<[health: ServiceHealth]>): void {
  const { authToken } = service.config;
  // `auth` is added only when a token is configured. Otherwise the parameter is absent rather than
  // empty.
  const request = { path: urls.health, data: authToken ? { auth: authToken } : {} };
  // The reply itself is the record here, with no list or member to unpack first.
  ask(service, request, callback, (reply) => [readHealth(healthRecord(reply))]);
}

function readHealth({
  uptime,
  servers,
  version,
  os,
  processes,
  system,
  streams,
}: ReturnType<typeof healthRecord>): ServiceHealth {
  // A missing part goes on as undefined, which the language treats like an omitted argument, so
  // constructor defaults apply. For `servers` this keeps two cases apart: an empty list stays an
  // empty list, a missing one is undefined. The arguments go by position, so their order must
  // follow the constructor, where `streams` comes last although the record has it earlier.
  return new ServiceHealth(
    uptime,
    servers?.map(readServer),
    version && new ServiceHealthVersionInfo(version.service, version.kzapi, version.webServer),
    os && new ServiceHealthOsInfo(os.system, os.release, os.version, os.machine, os.processor, os.node),
    processes?.map(({ name, cpu, ram, serverId }) => new ServiceHealthProcessInfo(name, cpu, ram, serverId)),
    system &&
      new ServiceHealthSystemInfo(system.cores, system.memory?.total, system.memory?.available, system.cpu),
    streams && new ServiceHealthStreamInfo(streams.compressed, streams.uncompressed),
  );
}

/**
 * `serverID` and `streams` are taken out because the stream info needs the id as well: recorder 1
 * with 3 compressed and 1 uncompressed streams gives `ServerHealthStreamInfo(1, 3, 1)`.
 */
function readServer({ serverID, streams, ...server }: Read<typeof serverRecord>): ServerHealth {
  return new ServerHealth(
    serverID,
    server.serverAddress,
    server.liveConnections,
    server.searchConnections,
    server.passthroughError,
    server.users,
    streams && new ServerHealthStreamInfo(serverID, streams.compressed, streams.uncompressed),
  );
}
